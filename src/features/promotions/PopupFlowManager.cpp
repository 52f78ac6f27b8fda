#include "features/promotions/PopupFlowManager.h"

#include "data/Log.h"
#include "features/level/FirstTryWinManager.h"
#include "features/level/popups/PostGameRevampPopup.h"
#include "features/level/popups/PregameRevampPopup.h"
#include "features/level/popups/RetryRevampPopup.h"
#include "features/level/screen/ConfirmQuitGamePopUp.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/level/sliders/LevelStartSlider.h"
#include "features/loading/LoadingPopup.h"
#include "features/promotions/EndOfContentPopup.h"
#include "runtime/Runtime.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {

void PopupFlowManager::build() {
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(bus, NotificationType::SHOW_LOADING_POPUP, [this] { showLoadingPopup(); });
    on(bus, NotificationType::HIDE_LOADING_POPUP, [this] { _loadingPopupShown = false; });
}

void PopupFlowManager::showLoadingPopup() {
    if (!std::exchange(_loadingPopupShown, true)) rt::make<LoadingPopup>()->displayPopUp();
}

void PopupFlowManager::queuePregamePopup(std::string_view, const LevelDef& level,
                                         const RequestStartGameDef& request) {
    if (!FLPopUpManager::hasPopupInQueue(PregameRevampPopup::NAME))
        rt::make<PregameRevampPopup>(level, request)->pushToQueue();
}

void PopupFlowManager::showLevelStartSlider(const LevelDef& level) {
    rt::make<LevelStartSlider>(level)->displayPopUp();
}

void PopupFlowManager::showPrefailSlider(const LevelDef& level) {
    showEndGameSlider(LevelEndSlider::LOSE, level.numericId);
}

void PopupFlowManager::showEndGameSlider(rt::Name type, int levelId) {
    const int multiplier = Singleton::firstTryWinManager().getRewardMultiplier(levelId);
    rt::make<LevelEndSlider>(type, levelId, multiplier)->displayPopUp();
}

void PopupFlowManager::showLevelCompletePopup(const LevelResult& result) {
    rt::make<PostGameRevampPopup>(result)->displayPopUp();
}

void PopupFlowManager::showLevelFailPopup(const LevelDef& level) {
    rt::make<RetryRevampPopup>(level)->pushToQueue();
}

void PopupFlowManager::showLevelResultData(bool won) {
    rt::getLogger("PopupFlowManager").info("The level was %s", won ? "won" : "lost");
    after(0, [] { Singleton::notificationDispatcher().send(NotificationType::EXIT_GAME); });
}

void PopupFlowManager::showLevelUnavailablePopup() {
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(texts.getText("level_unavailable_title"), texts.getText("level_unavailable_body"))
        ->pushToQueue();
}

void PopupFlowManager::showQuitLevelPopup() {
    rt::make<ConfirmQuitGamePopUp>([] {
        Singleton::user().incrementQuits();
        Singleton::notificationDispatcher().send(NotificationType::FAIL_GAME,
                                                 rt::Value::object({{"type", "quitButton"}}));
    })->displayPopUp();
}

void PopupFlowManager::endOfContent() {
    constexpr std::string_view MARK = "EndOfContent";
    User& user = Singleton::user();
    if (!user.isUserOnLastLevel() || user.isPopupShowed(MARK)) return;
    user.recordPopupShownTime(MARK);
    rt::make<EndOfContentPopup>()->pushToQueue();
}

void PopupFlowManager::showQuitAppPopup() {
    rt::make<ConfirmQuitGamePopUp>()->pushToQueue();
}

}  // namespace game
