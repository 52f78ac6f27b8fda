#include "features/social/mail/MailBackground.h"

#include "features/social/identity/SIWAManager.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/social/popups/FriendsListPopup.h"

namespace game {

static FacebookManager& facebook() {
    return FacebookManager::instance();
}

void MailBackground::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("list", _list);
    b.need("inviteButton", _inviteButton);
    b.need("phone_container", _phone_container);
}

void MailBackground::build() {
    UIBuilderUIElement::build();
    _inviteButton->setVisible(!Singleton::siwaManager().isAppleConnected());
    tap(_inviteButton, [] { invite(); });
}

void MailBackground::invite() {
    if (!facebook().connected()) return rt::make<ConnectToFacebookPopup>(invite)->displayPopUp();
    if (!facebook().seesFriends()) return facebook().askToSeeFriends();
    rt::make<FriendsListPopup>(Hearts::Send)->displayPopUp();
}

}  // namespace game
