#include "features/rewards/RewardPopup.h"

#include "features/rewards/Celebration.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopupClasses.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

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
    _kind = Kind::Reward;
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
    _amount->setText(amountText(_reward));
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

// ---- any reward ----

RewardPopup::RewardPopup(RewardDef reward, Options options)
    : SingleRewardPopup(NAME, "claim_reward_layout", std::move(reward), std::move(options)) {}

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
    if (!_options.messageKey.empty()) _message->setText(localized(_options.messageKey));
    takeTheEventsWords();
    explainEndlessHearts();
    if (_options.extraLootId.empty()) return;
    const rt::Value loot = LootConfigVO::get()->extraQuestsReward[_options.extraLootId];
    if (loot.isObject()) offerExtraReward(loot);
}

void RewardPopup::onExitCallback() {
    continueTutorial();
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
