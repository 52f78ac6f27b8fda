#include "features/lives/HeartsFromFriends.h"

#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/social/popups/FacebookLivesPopup.h"
#include "features/social/popups/FriendsListPopup.h"
#include "features/social/requests/GameSocialHelper.h"
#include "features/store/AbstractStoreObject.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

FacebookManager& facebook() {
    return FacebookManager::instance();
}

}  // namespace

void HeartsFromFriends::start(Wish wish) {
    HeartsFromFriends& self = Singleton::service<HeartsFromFriends>();
    self._waiting.end();
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    if (Singleton::socialInterface().isSocialConnected()) return showFriends(wish);
    self.logIn(wish);
}

void HeartsFromFriends::startAtHome(Wish wish) {
    rt::Scope& waiting = Singleton::service<HeartsFromFriends>()._waiting;
    waiting.end();
    waiting.once(bus(), NotificationType::MAP_ACTIVATED, [wish] { start(wish); });
}

// Logs the player in. Opens the list of friends when the popup about the login has closed, unless the login
// fails.
void HeartsFromFriends::logIn(Wish wish) {
    _waiting.once(bus(), NotificationType::FB_CONNECT_POPUP_CLOSE, [wish] {
        if (facebook().connected()) showFriends(wish);
    });
    facebook().loginWithCallback({.source = "social_connect_from_lives_popup"},
                                 guarded([this](FacebookManager::Outcome outcome) {
                                     if (outcome != FacebookManager::Outcome::SocialReady) _waiting.end();
                                 }));
}

void HeartsFromFriends::showFriends(Wish wish) {
    if (wish == Wish::AskOrInvite && LifeStoreObject::getAmountToMax() == 0) return;
    const auto mode = wish == Wish::Send ? FacebookLivesPopup::Mode::Send : FacebookLivesPopup::Mode::Ask;
    if (wish == Wish::Send ? GameSocialHelper::hasFriendsToSend() : GameSocialHelper::hasFriendsToAsk())
        return rt::make<FacebookLivesPopup>(mode)->displayPopUp();
    if (!facebook().connected())
        return rt::make<ConnectToFacebookPopup>([wish] { showFriends(wish); })->displayPopUp();
    if (!facebook().seesFriends()) return facebook().askToSeeFriends();
    if (wish != Wish::AskOrInvite) return rt::make<FacebookLivesPopup>(mode)->displayPopUp();
    rt::make<FriendsListPopup>(Hearts::Ask)->displayPopUp();
}

}  // namespace game
