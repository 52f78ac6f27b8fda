// The social network's side: one account, which belongs to this device, however the game reaches it, and the
// ten friends whom the game's server knows too.
#pragma once
#include "services/device/phone/Phone.h"

namespace game::SocialAccount {

constexpr const char* KEPT_AS =
    "social";  // {session: {accessToken, expireDate, name, permissions, ...}, ...}

std::string id();
rt::Value failure(std::string_view why);

bool isValid(const rt::Value& session);
rt::Value renewed(rt::Value session = {});

// Asks the player to log in or, while the session is valid, only to grant what is missing. `answered` gets
// the new session, or the present one with the refusals noted; if it gets an error, neither counts.
struct Outcome {
    rt::Value session;
    bool agreed = false;
    std::string error;
};
Question loginSheet(const rt::Value& session, const rt::Value& permissions);
Outcome outcomeOf(const Answer&, rt::Value session, const rt::Value& permissions);

rt::Value graph(const rt::Value& session, std::string_view path, const rt::Value& params,
                std::string_view method);

// A request to friends, or a post; and what the network answers once it is sent.
Question dialog(const rt::Value& params, bool isRequest);
rt::Value sent(const rt::Value& params, bool isRequest);

rt::Value listOf(const rt::Value& words);  // separated by commas

}  // namespace game::SocialAccount
