#pragma once
#include "services/ServicesManager.h"

namespace game {

// No build offers signing in with Apple, but players who already have an Apple account's id are recognised.
class SIWAManager : public IService {
public:
    static constexpr rt::Name NAME = "SIWAManager";

    void injectDependencies(ServicesManager&) override { loadCredentials(); }

    bool appleAuthIsAvailable() const { return available; }
    bool isAppleConnected() const;

    void loadCredentials() {}
    void testSIWA() {}

    bool available = false;  // true only in tests, to show the popups
};

}  // namespace game
