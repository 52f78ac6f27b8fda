#pragma once
#include "features/social/FacebookManager.h"
#include "features/social/popups/ThemedPopup.h"

namespace game {

// Asks the player to connect to the social network, which pays coins the first time. `connected` runs only
// after a success, but the exit callback always runs.
class ConnectToFacebookPopup : public ThemedPopup {
public:
    static constexpr rt::Name NAME = "ConnectToFacebookPopup";
    struct Options {
        bool quiet = false;                   // shows no popup on success
        bool waitForUserStateUpdate = false;  // stays until the player's state changes, at most 5 seconds
    };
    explicit ConnectToFacebookPopup(rt::Action connected = nullptr);
    ConnectToFacebookPopup(rt::Action connected, Options options);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onFacebook(FacebookManager::Outcome);
    void finish() { closeThen(std::move(_connected)); }

    rt::Action _connected;
    Options _options;
    rt::Scope _waiting{*this};
    ContainerButton *_button_close = nullptr, *_connectButton = nullptr;
    rt::Container* _incentive = nullptr;
    rt::TextField* _incentiveQty = nullptr;
};

}  // namespace game
