#include "features/store/rows/FreeBoxElement.h"

#include "features/rewards/Rewards.h"
#include "features/rewards/TapAnywhereRewardPopup.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"

#include <cmath>

namespace game {

void FreeBoxElement::bind(rt::Binder& b) {
    StoreRowElement::bind(b);
    b.need("on", _on);
    b.need("off", _off);
    b.need("timerText", _timerText);
}

void FreeBoxElement::build() {
    StoreRowElement::build();
    on(bus(), NotificationType::DEACTIVATE, [this] { _nextTick.cancel(); });
    on(bus(), NotificationType::ACTIVATE, [this] { showState(); });
    showState();
}

void FreeBoxElement::showState() {
    const double left = StoreScreenController::millisecondsUntilFreeBox(_box.id);
    _on->setVisible(left <= 0);
    _off->setVisible(left > 0);
    _nextTick.cancel();
    if (left <= 0) return;
    _timerText->setText(TimeFormat::formatTimeAbvSimplified(std::ceil(left / 1000) - 1));
    _nextTick = afterMs(std::int64_t(std::min(std::ceil(left), 1000.0)), [this] { showState(); });
}

void FreeBoxElement::onPurchaseButton() {
    if (StoreScreenController::millisecondsUntilFreeBox(_box.id) > 0) return showState();
    Singleton::gs().saveSoon();
    Singleton::user().setBoxTimer(_box.id, StoreManager::FREE_BOX_TIMER_ID,
                                  double(rt::now()) + BootstrapConfig::getFeaturesConfig()->boxResetTime);
    Rewards granted =
        Singleton::rewardGeneralSystem().claimRewards(_box.whatCanBeWon().rollForPrize(), "freeBox");
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    if (!granted.empty()) rt::make<TapAnywhereRewardPopup>(std::move(granted))->insertFirstInQueue();
    showState();
}

}  // namespace game
