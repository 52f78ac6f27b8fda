#include "features/quests/CollectionPurchaseBoostPopup.h"

#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "services/assets/SceneAtOnce.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/texts/TimeFormat.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using Popup = CollectionPurchaseBoostPopup;

constexpr float SPARKS_OVERHANG = 5, SPARKS_HEIGHT = 0.4f;

const PopupClasses::Entry ENTRY{
    Popup::NAME, [](const PopupContext& context) {
        const Quest* quest = Singleton::questManager().getBoostableQuest(context.eventId);
        return rt::make<Popup>(quest ? quest->definition() : QuestVO(), Popup::Occasion::RePurchase);
    }};

// Forgets that a renewal was offered, so that it is offered again when the new boost runs out.
void clearPendingMark(const std::string& questId) {
    Singleton::localPersist().edit(
        [&](LocalData& data) { data.pendingPopups.set(questId + ".CollectionPurchaseBoostPopup", false); });
}

}  // namespace

void CollectionPurchaseBoostPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("leftImage", _left.image);
    b.need("leftBackgroundImage", _left.backgroundImage);
    b.need("leftQuestImage", _left.questImage);
    b.need("leftBoostIcon", _left.boostIcon);
    b.need("rightImage", _right.image);
    b.need("rightBackgroundImage", _right.backgroundImage);
    b.need("rightQuestImage", _right.questImage);
    b.need("rightBoostIcon", _right.boostIcon);
    b.need("descriptionText0", _descriptionText0);
    b.need("descriptionText1", _descriptionText1);
    b.need("descriptionQuestImage", _descriptionQuestImage);
    b.need("durationText", _durationText);
    b.need("bonusText", _bonusText);
    b.need("coinsButton", _coinsButton);
    b.need("coinsButtonText", _coinsButtonText);
    b.need("coinsButtonImage", _coinsButtonImage);
    b.need("adsButton", _adsButton);
    b.need("closeButton", _closeButton);
}

void CollectionPurchaseBoostPopup::init() {
    if (!Singleton::questManager().getBoostableQuest(_questVO.id))
        throw rt::LoadError("There is no quest \"" + _questVO.id + "\" to boost");
    loadSceneAtOnce("questBoost", "orloIrked");
    UIBuilderPopup::init();
    showOffer();
    showRivals();
    tap(_closeButton, [this] { closePopUp(); });
    tap(_adsButton, [this] { onWatchVideo(); });
    tap(_coinsButton, [this] { onPurchase(); });
    on(bus(), NotificationType::TIME_CHEATED, [this] { closePopUp(); });
}

// The price is always in coins, whatever currency the quest names.
void CollectionPurchaseBoostPopup::showOffer() {
    IronSourceManager& ads = Singleton::adVideoManager();
    const bool forAVideo = ads.setUpAdOpportunity(VIDEO_ZONE) && ads.getChance(VIDEO_ZONE);
    const double price = forAVideo ? 0 : _questVO.boosterBonusPrice;
    _item.type = StoreManager::QUEST_BOOST;
    _item.name = _questVO.id;
    _item.amount =
        rt::Value(price != 0 ? _questVO.boosterBonusTimePurchase : _questVO.boosterBonusTimeAd).toInt();
    _item.asset = GenericQuestManager::getIconTexture(_questVO);
    _item.costOverride = price;
    _item.fromAd = price == 0;

    _adsButton->setVisible(forAVideo);
    _coinsButton->setVisible(!forAVideo);
    RewardElement::showIcon(*_coinsButtonImage, "generic_coin_reward");
    _coinsButtonText->setText(
        localized("event_text_buy_for_label").append(" ").append(std::to_string(_item.price())));
    _durationText->setText(TimeFormat::formatTimeAbvSimplified(_item.amount / 1000.0));

    const double bonus = _questVO.boosterBonusAmount;
    if (_questVO.boosterBonusType == QuestVO::BONUS_FIXED)
        _bonusText->setText(std::string("+").append(rt::numberToText(bonus)));
    if (_questVO.boosterBonusType == QuestVO::BONUS_MULTIPLIER)
        _bonusText->setText(rt::numberToText(std::round(bonus * 100 - 100)).append("%"));
}

void CollectionPurchaseBoostPopup::showRivals() {
    for (rt::Image* image : {_left.questImage, _right.questImage, _descriptionQuestImage})
        RewardElement::showIcon(*image, _item.asset);
    RewardElement::showIcon(*_left.image, _rePurchase ? "orloIrked" : "orloGleeful");
    RewardElement::showIcon(*_right.image, _rePurchase ? "ostrichTrigger" : "ostrichAngry");
    _descriptionText0->setVisible(!_rePurchase);
    _descriptionQuestImage->setVisible(!_rePurchase);
    if (_rePurchase) _descriptionText1->setText(localized("event_leaderboard_run_out"));

    const Side &boosted = _rePurchase ? _right : _left, &plain = _rePurchase ? _left : _right;
    plain.boostIcon->setVisible(false);
    plain.backgroundImage->setVisible(false);

    ParticleField& sparks = addParticleField();
    boosted.image->parent()->addChildAt(sparks, 0);
    const rt::Rect figure = boosted.image->boundsIn(sparks);
    const float y = figure.y + SPARKS_HEIGHT * figure.height;
    Singleton::particleEffects().activatePresetLineEffects(
        sparks, {figure.x - SPARKS_OVERHANG, y}, {figure.right() + SPARKS_OVERHANG, y}, {"questBoostEffect"});
}

// The player gets the boost for a video even if this popup was closed meanwhile.
void CollectionPurchaseBoostPopup::onWatchVideo() {
    onButtonClick("QuestRewardBoost");
    Singleton::adVideoManager().playVideo(
        [item = _item, close = guarded([this] { closePopUp(); })]() mutable {
            if (item.buy()) clearPendingMark(item.name);
            close();
        },
        VIDEO_ZONE, _item.name, _item.amount);
}

void CollectionPurchaseBoostPopup::onPurchase() {
    if (std::exchange(_buying, true)) return;
    onButtonClick("QuestRewardBoostPurchase");
    Singleton::purchaseFlowManager().buy(_item, guarded([this](bool bought) {
                                             _buying = bought;
                                             if (!bought) return;
                                             clearPendingMark(_item.name);
                                             closePopUp();
                                         }));
}

}  // namespace game
