// STAND-IN
// Nobody has moved in next door: the lists of friends say so.
#pragma once
#include "services/bus/SocialNotifications.h"
#include "ui/popups/GenericImagePopup.h"

namespace game {

class NoFriendsPopup : public GenericImagePopup {
protected:
    explicit NoFriendsPopup(rt::Name popupName)
        : GenericImagePopup(popupName,
                            {"heart_gift", localized("no_friends_title"), localized("no_friends_body")},
                            nullptr) {}
};

class FacebookLivesPopup : public NoFriendsPopup {
public:
    enum class Mode { Send, Ask };
    explicit FacebookLivesPopup(Mode) : NoFriendsPopup("FacebookLivesPopup") {}
};

class FriendsListPopup : public NoFriendsPopup {
public:
    struct Offers {
        bool invite, askForLives;
    };
    explicit FriendsListPopup(Offers) : NoFriendsPopup("FriendsListPopup") {}
};

class ConnectToFacebookPopup : public NoFriendsPopup {
public:
    explicit ConnectToFacebookPopup(rt::Action /*connected*/) : NoFriendsPopup("ConnectToFacebookPopup") {
        setExitCallback([] { bus().send(NotificationType::FB_CONNECT_POPUP_CLOSE); });
    }
};

}  // namespace game
