#pragma once
#include "services/ServicesManager.h"

namespace game {

// Signing in with Apple, which no build offers. An account that was linked elsewhere is still known by its
// id.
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
