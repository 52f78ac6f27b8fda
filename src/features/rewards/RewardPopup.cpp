#include "features/rewards/RewardPopup.h"

#include "features/events/EventManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/Celebration.h"
#include "features/rewards/ExtraRewardManager.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

constexpr std::string_view VIDEO_ZONE = "QuestRewardBoost";

const RewardPopupClasses::Entry UNLIMITED{
    Rewarder::REWARD_UNLIMITED_BOOSTER, [](const RewardDef& reward, const RewardOccasion& occasion) {
        return rt::make<UnlimitedRewardPopup>(reward, RewardPopupOptions{occasion.eventId, occasion.goalId});
    }};

}  // namespace

SingleRewardPopup::SingleRewardPopup(rt::Name popupName, std::string_view layoutName, RewardDef reward,
                                     Options options)
    : UIBuilderPopup(popupName, layoutName, BackKey::Closes), _reward(std::move(reward)),
      _options(std::move(options)) {
    _isPriority = true;
    setExitCallback(std::move(_options.onClose));
}

void SingleRewardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("playButton", _playButton);
    b.need("title", _title);
    b.need("message", _message);
    b.need("amount", _amount);
}

void SingleRewardPopup::init() {
    UIBuilderPopup::init();
    _amount->setText(_reward.isTimed() ? TimeFormat::formatUnlimitedLivesReward(_reward.wholeAmount())
                                       : RewardElement::amountText(_reward));
    tap(_playButton, [this] { closePopUp(); });
}

void SingleRewardPopup::postInit() {
    UIBuilderPopup::postInit();
    playLayoutTweens("onOpen");
    Celebration::begin(addParticleField());
}

rt::Ref<rt::DisplayObject> SingleRewardPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(Celebration::DIMMING);
}

void SingleRewardPopup::takeTheEventsWords() {
    const EventDef* event = Singleton::eventManager().getEvent(_options.eventId);
    const auto words = event ? event->getPopup("reward") : std::nullopt;
    if (!words) return;
    if (!words->bannerText.empty()) _title->setText(localized(words->bannerText));
    if (!words->message.empty()) _message->setText(localized(words->message));
}

// ---- any reward ----

RewardPopup::RewardPopup(RewardDef reward, Options options)
    : SingleRewardPopup(NAME, "claim_reward_layout", std::move(reward), std::move(options)) {
    _kind = Kind::Reward;
}

void RewardPopup::bind(rt::Binder& b) {
    SingleRewardPopup::bind(b);
    b.need("imageInstance", _imageInstance);
    b.need("extraRewardsContainer", _extraRewardsContainer);
    b.need("yesButton", _yesButton);
    b.need("noButton", _noButton);
}

void RewardPopup::init() {
    SingleRewardPopup::init();
    _extraRewardsContainer->setVisible(false);
    RewardElement::showIcon(*_imageInstance, Celebration::largeIconOf(_reward));
    if (_reward.type == Rewarder::SRC_COLLECTIBLE) {
        _title->setText(localized("collectible_made_title"));
        _message->setText(localized(_reward.asset + "-name"));
    }
    takeTheEventsWords();
    if (_options.extraLootId.empty() || Singleton::tutorialManager().active()) return;
    const rt::Value loot = LootConfigVO::get()->extraQuestsReward[_options.extraLootId];
    if (loot.isObject()) offerExtraReward(loot);
}

void RewardPopup::offerExtraReward(const rt::Value& loot) {
    IronSourceManager& ads = Singleton::adVideoManager();
    const auto features = BootstrapConfig::getFeaturesConfig();
    const bool forAVideo = ads.setUpAdOpportunity(VIDEO_ZONE) && ads.canShowAd(VIDEO_ZONE);
    if (!forAVideo && !features->purchasableExtraRewards) return;

    _playButton->setVisible(false);
    _extraRewardsContainer->setVisible(true);
    part(*_yesButton, "icon_adsense_small").setVisible(forAVideo);
    part(*_yesButton, "hud_coin_icon").setVisible(!forAVideo);
    auto& price = part<rt::TextField>(*_yesButton, "coinAmount");
    price.setVisible(!forAVideo);
    price.setText(std::to_string(features->extraRewardsCost));

    // A video that was watched pays even if this popup has been sent away meanwhile.
    const ExtraRewardOffer offer{loot, guarded([this] { closePopUp(); })};
    tap(_noButton, [this] { closePopUp(); });
    tap(_yesButton, [offer, forAVideo] {
        if (!forAVideo) return bus().send(NotificationType::CALCULATE_PURCHASABLE_EXTRA_REWARD, offer);
        Singleton::adVideoManager().playVideo(
            [offer] { bus().send(NotificationType::CALCULATE_ADVERTISEMENT_EXTRA_REWARD, offer); },
            VIDEO_ZONE, "", 1);
    });
}

void RewardPopup::onExitCallback() {
    if (Singleton::tutorialManager().started()) bus().send(NotificationType::TAP, {});
    SingleRewardPopup::onExitCallback();
}

// ---- an unlimited booster ----

void UnlimitedRewardPopup::bind(rt::Binder& b) {
    SingleRewardPopup::bind(b);
    b.need("unlimitedMovesImage", _unlimitedMovesImage);
    b.need("unlimitedRainbowImage", _unlimitedRainbowImage);
    b.need("unlimitedDoubleRainbowImage", _unlimitedDoubleRainbowImage);
}

void UnlimitedRewardPopup::init() {
    SingleRewardPopup::init();
    _unlimitedMovesImage->setVisible(_reward.name == "plus_extra_moves");
    _unlimitedRainbowImage->setVisible(_reward.name == "rainbow");
    _unlimitedDoubleRainbowImage->setVisible(_reward.name == "rainbow_double");
    _message->setText(
        Singleton::textManager().getText("timed_rewards_claim_screen", _reward.amount / 60'000));
    takeTheEventsWords();
}

}  // namespace game
