#pragma once
#include "features/social/FacebookManager.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

class GenericPopup;

// Signing in from the title: the network's login, a wait for the friends, and a word on how it went. However
// it goes, it ends with COMPLETE and the game begins; only an offline player stays on the title.
class TitleSignIn : public rt::EventDispatcher {
public:
    void start();  // a second press meanwhile does nothing

private:
    void ending() override { closeConnectingPopup(); }
    void updateFBButton(FacebookManager::Outcome);
    void goOnOnceRead();
    void endWait();
    void closeConnectingPopup();

    rt::Scope _waiting{*this};
    rt::Weak<GenericPopup> _connectingPopup;
    bool _inProgress = false;
};

}  // namespace game
