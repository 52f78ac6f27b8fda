/*
 * Opens the loading popup on a notice and the quit question on a direct call. One flag links the
 * two loading notices, so that repeated requests do not stack popups.
 */
#include "standin/PopupFlowManager.h"

#include "app/loading/LoadingPopup.h"
#include "runtime/Runtime.h"
#include "standin/StandInPopups.h"

namespace game {

void PopupFlowManager::build() {
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(bus, NotificationType::SHOW_LOADING_POPUP, [this] { showLoadingPopup(); });
    on(bus, NotificationType::HIDE_LOADING_POPUP, [this] { _loadingPopupShown = false; });
}

void PopupFlowManager::showLoadingPopup() {
    // exchange sets the flag and returns its old value: the first request opens a popup, a second
    // one does nothing until HIDE_LOADING_POPUP clears the flag.
    if (!std::exchange(_loadingPopupShown, true)) rt::make<LoadingPopup>()->displayPopUp();
}

void PopupFlowManager::showQuitAppPopup() {
    constexpr QuestionPopup::Keys KEYS{"quit_app_title", "quit_app_body", "quit_app_yes", "quit_app_no"};
    rt::make<QuestionPopup>(rt::Name("QuitAppPopup"), KEYS, [](bool yes) {
        if (yes) rt::runtime().quit();
    })->pushToQueue();
}

}  // namespace game
