// STAND-IN
// The game services let everybody in for the rest of the run, and keep no achievements.
#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game {

class GoogleServicesManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GoogleServicesManager";
    static constexpr rt::Message<> SIGNED_IN{"signedIn"}, SIGNED_OUT{"signedOut"};

    void init() {}
    bool isSignedIn() const { return _signedIn; }
    void signIn() {
        _signedIn = true;
        send(SIGNED_IN);
    }
    void signOut() {
        _signedIn = false;
        send(SIGNED_OUT);
    }
    void showAcheivements() {}

private:
    bool _signedIn = false;
};

class VantorIdentityManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VantorIdentityManager";
    void startup() {}
};

}  // namespace game
