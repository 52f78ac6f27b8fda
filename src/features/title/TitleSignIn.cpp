#include "features/title/TitleSignIn.h"

#include "features/social/SocialInterface.h"
#include "services/ServicesManager.h"
#include "services/analytics/LoggingManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

constexpr int LONGEST_WAIT_MS = 4000;
constexpr double LOOK_SECONDS = 0.1;

std::string text(std::string_view key) {
    return Singleton::textManager().getText(key);
}

}  // namespace

void TitleSignIn::start() {
    Singleton::loggingManager().logInKibana("loadingInfo");
    if (_inProgress) return;

    if (Singleton::networkAvailable()) {
        _inProgress = true;
        FacebookManager::instance().loginWithCallback(
            {.source = "social_connect_from_title", .quiet = true, .hideExitButton = true},
            guarded([this](FacebookManager::Outcome outcome) { updateFBButton(outcome); }));
    } else {
        rt::make<NetworkUnavailablePopup>()->displayPopUp();
    }
    Singleton::loggingManager().logInKibana("loadingInfo");
}

void TitleSignIn::updateFBButton(FacebookManager::Outcome outcome) {
    _inProgress = false;
    if (outcome != FacebookManager::Outcome::SocialReady) return goOnOnceRead();

    _waiting.on(bus(), rt::COMPLETE, [this] { endWait(); });
    _waiting.afterMs(LONGEST_WAIT_MS, [this] { endWait(); });
    const auto popup = rt::make<GenericPopup>(text("connecting_to_fb_title"), text("connecting_to_server"),
                                              GenericPopup::HIDDEN);
    _connectingPopup = popup;
    popup->displayPopUp();
}

// Waits until the player has closed the message about the result, so that nothing opens over it.
void TitleSignIn::goOnOnceRead() {
    _waiting.every(LOOK_SECONDS, [this] {
        if (!FLPopUpManager::getAllPopUps().empty()) return;
        _waiting.end();
        send(rt::COMPLETE);
    });
}

void TitleSignIn::endWait() {
    _waiting.end();
    closeConnectingPopup();

    const bool connected = Singleton::socialInterface().isFacebookConnected();
    const auto result = rt::make<GenericImagePopup>(
        "fb_connected", text(connected ? "success_title" : "connectFB_feedback_title"),
        connected ? FacebookManager::instance().successText() : text("network_unavailable_body"),
        text("ok_button_label"));
    result->setExitCallback(guarded([this] { send(rt::COMPLETE); }));
    result->displayPopUp();
}

void TitleSignIn::closeConnectingPopup() {
    std::exchange(_connectingPopup, nullptr).with([](GenericPopup& popup) { popup.closePopUp(); });
}

}  // namespace game
