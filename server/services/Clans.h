// The chat and gifts of a clan. They are deleted with the clan.
#pragma once
#include "server/Service.h"

namespace server {

constexpr Table CHAT{"chat"};    // owner: the clan; key: the message's number
constexpr Table GIFTS{"gifts"};  // owner: the clan; key: the request's id

bool isInClan(Call&, const std::string& clan);  // true if the caller is a member

// Kinds of messages that only the server writes.
enum class Notice {
    REQUEST = 5,
    INVITE,
    UNINVITE,
    ACCEPT,
    REJECT,
    JOIN,
    LEAVE,
    KICK,
    BAN,
    UNBAN,
    PROMOTE,
    DEMOTE,
    CREATE,
    NONE = -1
};
void sayInChat(Call&, const std::string& clan, Notice, const std::string& user);  // `user`: whom it concerns

}  // namespace server
