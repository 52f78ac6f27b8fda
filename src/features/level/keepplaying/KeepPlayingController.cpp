#include "features/level/keepplaying/KeepPlayingController.h"

#include "board/session/GameController.h"
#include "features/level/keepplaying/OutOfMovesHelper.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/sound/SoundNotification.h"
#include "services/sound/Sounds.h"

namespace game {

namespace {

constexpr std::string_view SPOON = "single_block_breaker";
constexpr int FIRST_LEVEL_WITH_SPOONS = 7;

double variationOf(const AbstractStoreObject& item, int numFails) {
    const rt::Value& prices = item.variations["numFails"];
    if (prices.empty()) return item.cost();
    for (const double price : {prices[numFails - 1].toDouble(), prices[prices.size() - 1].toDouble()})
        if (price != 0) return price;
    return item.cost();
}

}  // namespace

KeepPlayingController::KeepPlayingController(int levelId, Buttons buttons,
                                             rt::Ref<IExtraMovesController> extraMoves,
                                             BaseUIBuilderPopup* popup)
    : _levelId(levelId), _buttons(buttons), _extraMovesController(std::move(extraMoves)), _popup(popup) {}

void KeepPlayingController::build() {
    Object::build();
    forceCoinPurchaseUI(false);
}

void KeepPlayingController::forceCoinPurchaseUI(bool coins) {
    _adsAvail =
        !coins && Singleton::adVideoManager().adHelper().setupAdOpportunityIfAvailableDTEHelper(_popup);
    determineSumPay();
}

void KeepPlayingController::determineSumPay() {
    const int numFails = std::max(Singleton::gameController().matchManager().numFails(), 1);
    const bool videoOnly = _adsAvail && _buttons == Buttons::Single;
    _keepPlayingStoreItem = _extraMovesController->getStoreObject(
        videoOnly ? "keep_playing_ad_tier_1" : "keep_playing_tier_" + std::to_string(numFails));
    _sumPay = _keepPlayingStoreItem ? variationOf(*_keepPlayingStoreItem, numFails) : 0;
    if (_keepPlayingStoreItem) _keepPlayingStoreItem->currentVariation = _sumPay;
}

void KeepPlayingController::onKeepPlaying(Answer answer) {
    _adsAvail ? onKeepPlayingAd(std::move(answer)) : onKeepPlayingCoins(std::move(answer));
}

void KeepPlayingController::onKeepPlayingCoins(Answer answer) {
    if (!_keepPlayingStoreItem) return answer(Outcome::NotPaid);
    AbstractStoreObject item = *_keepPlayingStoreItem;
    item.costOverride = sumPay();
    const bool paysAtOnce = isAffordable();
    _waiting.end();
    countTierOnceAffordable();
    _waiting.on(bus(), NotificationType::CURRENCY_UPDATED, [this] { countTierOnceAffordable(); });
    Singleton::purchaseFlowManager().buy(item, _waiting.guarded([this, paysAtOnce, answer](bool bought) {
        _waiting.end();
        if (!bought) return answer(Outcome::NotPaid);
        if (paysAtOnce) SoundNotification::play(Sounds::SOUND_COINS_PURCHASED);
        giveBonusBooster();
        answer(Outcome::Paid);
    }));
}

bool KeepPlayingController::isAffordable() const {
    return Singleton::user().getCurrencyBalance(_keepPlayingStoreItem->currency_type) >= sumPay();
}

// Counts the purchase before it happens, because the store's tracking report includes the count.
void KeepPlayingController::countTierOnceAffordable() {
    if (isAffordable() && !std::exchange(_tierCounted, true)) _extraMovesController->addBuyTier();
}

void KeepPlayingController::onKeepPlayingCallback() {
    if (!_keepPlayingStoreItem) return;
    AbstractStoreObject item = *_keepPlayingStoreItem;
    item.amount = 0;
    item.costOverride = 0;
    _extraMovesController->addBuyTier();
    if (item.buy()) giveBonusBooster();
}

void KeepPlayingController::giveBonusBooster() const {
    User& user = Singleton::user();
    if (_keepPlayingStoreItem->isPriceIncreased() && _levelId >= FIRST_LEVEL_WITH_SPOONS &&
        user.getBooster(User::BOOSTER, SPOON) < MAX_SPOONS) {
        user.adjustBooster(User::BOOSTER, SPOON, 1);
    }
}

void KeepPlayingController::onKeepPlayingAd(Answer answer) {
    const auto finish = [this, answer](Outcome outcome) {
        _waiting.end();
        answer(outcome);
    };
    _waiting.end();
    _waiting.on(bus(), NotificationType::REWARD_VIDEO_SUCCESS, [finish] { finish(Outcome::VideoPaid); });
    _waiting.on(bus(), NotificationType::REWARD_VIDEO_FAIL, [finish] { finish(Outcome::VideoFailed); });
    const bool online = Singleton::networkAvailable();
    Singleton::adVideoManager().adHelper().onVideo();
    if (!online) finish(Outcome::NotPaid);  // offline, neither of the two messages is sent
}

}  // namespace game
