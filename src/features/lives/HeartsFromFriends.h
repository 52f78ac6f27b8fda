#pragma once
#include "runtime/core/Object.h"

namespace game {

// Leads from the popups that sell hearts to the list of friends. A player who is not logged in logs in first,
// and the popups may close meanwhile.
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

    rt::Scope _waiting{*this};
};

}  // namespace game
