#pragma once
#include "runtime/core/Object.h"

namespace game {

// Leads from the popups of the hearts to the friends, by way of a login if need be. It goes on after they
// have closed.
class HeartsFromFriends : public rt::Object {
public:
    static constexpr rt::Name NAME = "HeartsFromFriends";
    enum class Wish {
        Send,
        Ask,
        AskOrInvite,  // of a player without any
    };

    static void start(Wish);
    static void startAtHome(Wish);  // once the player has arrived there

private:
    void logIn(Wish);
    static void showFriends(Wish);
    static void askForThePermission();

    rt::Scope _waiting{*this};
};

}  // namespace game
