#pragma once
#include "runtime/core/Object.h"

namespace game {

// Leads from the popups of the hearts to the friends, by way of a login if need be. It outlives those popups.
class HeartsFromFriends : public rt::Object {
public:
    static constexpr rt::Name NAME = "HeartsFromFriends";
    enum class Wish {
        Send,
        Ask,
        AskOrInvite,  // for a player without hearts
    };

    static void start(Wish);
    static void startAtHome(Wish);  // waits until the player is at home

private:
    void logIn(Wish);
    static void showFriends(Wish);
    static void askForThePermission();

    rt::Scope _waiting{*this};
};

}  // namespace game
