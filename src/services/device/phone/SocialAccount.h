// The pretend social network: one account, which is the same for the phone's extension, the web client and
// the web page, and ten friends whom the game's server knows, too.
#pragma once
#include "services/device/phone/Phone.h"

namespace game::SocialAccount {

// The name of the saved record {session: {accessToken, expireDate, name, permissions, ...}, ...}.
constexpr const char* KEPT_AS = "social";

std::string id();
rt::Value failure(std::string_view why);

bool isValid(const rt::Value& session);
rt::Value renewed(rt::Value session = {});

struct Outcome {
    rt::Value session;  // the new session, or the old one with the refusals added
    bool agreed = false;
    std::string error;
};

// Asks the player to log in. If the session is valid and only lacks permissions, asks just for those.
Question loginSheet(const rt::Value& session, const rt::Value& permissions);
Outcome outcomeOf(const Answer&, rt::Value session, const rt::Value& permissions);

rt::Value graph(const rt::Value& session, std::string_view path, const rt::Value& params,
                std::string_view method);

// Asks the player whether to send a request to friends, or a post. `sent` returns the network's response.
Question dialog(const rt::Value& params, bool isRequest);
rt::Value sent(const rt::Value& params, bool isRequest);

rt::Value listOf(const rt::Value& words);  // splits the text at its commas

}  // namespace game::SocialAccount
