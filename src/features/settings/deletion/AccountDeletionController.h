#pragma once
#include "runtime/core/Object.h"

#include <string>

namespace game {

// The part of deleting an account that happens at the help desk.
class AccountDeletionController : public rt::Object {
public:
    static constexpr rt::Name NAME = "AccountDeletionController";

    static void reconnectToSIWA();  // sends SIWA_REVOKED, with `true` if the deletion can go on
    bool openConversation();        // signs out first; false if the help desk cannot open
    static bool deleteUserData();   // notes that the next start must delete the data; false if that fails

private:
    enum class Stage { Opening, AwaitingConfirmation, Over };

    static std::string logOutFromAccounts();  // returns the social id that the player had
    void onReply(const std::string&);

    Stage _stage = Stage::Over;
    rt::Scope _attempt{*this};
};

}  // namespace game
