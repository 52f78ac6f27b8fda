#include "features/level/popups/before/FirstTryWinFTUE.h"

#include "features/rewards/FirstTryWinManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

namespace {

constexpr std::string_view FEATURE = "FirstTryWin";

void report(int step, std::string what) {
    Singleton::trackingManager().gameTutorialstep(step, {step, "FTUEFirstTryWinRevamp", std::move(what)});
}

void introduceIfDue() {
    User& user = Singleton::user();
    const FirstTryWinManager& rule = Singleton::firstTryWinManager();
    if (!user.dioramaTutorialShown() || !rule.enabled() ||
        user.getFeatureData(FEATURE, "ftuePopupWatched").toBool() ||
        user.currentLevelId() < rule.getFTUELevel() ||
        FLPopUpManager::hasPopupInQueue(FTUERevampPopup::NAME)) {
        return;
    }
    if (user.getFeatureData(FEATURE, "user1stTryWinLevel").toInt() == 0)
        user.setFeatureData(FEATURE, "user1stTryWinLevel", user.currentLevelId());
    rt::make<FTUERevampPopup>()->pushToQueue(
        [] { Singleton::user().setFeatureData(FEATURE, "ftuePopupWatched", true); });
}

}  // namespace

void FirstTryWinFTUE::build() {
    Object::build();
    on(bus(), NotificationType::CHECK_FTUE_POPUP, introduceIfDue);
}

void FTUERevampPopup::bind(rt::Binder& b) {
    RevampBasePopup::bind(b);
    b.need("buttonNext", _buttonNext);
}

void FTUERevampPopup::init() {
    RevampBasePopup::init();
    tap(_buttonNext, [this] { closePopUp(); });
    playLayoutTweens("onOpen");
    report(0, "show");
}

void FTUERevampPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    RevampBasePopup::closePopUp(std::move(closed), std::move(motion));
    report(1, "complete");
}

}  // namespace game
