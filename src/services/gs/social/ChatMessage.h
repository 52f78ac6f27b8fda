#pragma once
#include "data/Record.h"

namespace game::gs {

struct ChatMessage {
    enum Tag : int {
        DISCONNECT,
        TEXT,
        GIFT_REQUEST,
        GIFT_RECEIVE,
        SYSTEM,
        CLAN_REQUEST,
        CLAN_INVITE,
        CLAN_UNINVITE,
        CLAN_ACCEPT,
        CLAN_REJECT,
        CLAN_JOIN,
        CLAN_LEAVE,
        CLAN_KICK,
        CLAN_BAN,
        CLAN_UNBAN,
        CLAN_PROMOTE,
        CLAN_DEMOTE,
        CLAN_CREATE,
        GIFT_ACCEPT
    };

    double timestamp = 0;  // when the message was written, in ms since 1970
    int tag = TEXT;
    std::string source, name;  // the sender's id and display name
    std::string dest;          // game id + "." + topic
    std::string body;
    std::string item, request;  // for a gift
    std::string userTag;
    std::string user;  // the player whom it concerns, if the service names one
    rt::Value userData;

    rt::Value asJSONValue() const;
    static const rt::FieldList& fields();
};

}  // namespace game::gs
