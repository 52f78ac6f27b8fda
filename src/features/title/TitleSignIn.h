#pragma once
#include "features/social/FacebookManager.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

class GenericPopup;

// Signing in from the title: the social network's login, a wait of a few seconds, and a message about the
// result. Afterwards it sends COMPLETE, whatever the result, and the game begins. An offline player only
// reads that there is no connection, and stays on the title.
class TitleSignIn : public rt::EventDispatcher {
public:
    void start();  // ignored during an attempt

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
