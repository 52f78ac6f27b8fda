#pragma once
#include "data/Record.h"

namespace game {

// A letter that the game itself puts into the player's inbox: it holds the gift that came with a reminder.
struct UserMessageVO {
    std::string id, sender, type, giftId;
    std::string giftType;  // see AbstractMessage.h
    std::string body;
    rt::Value data;  // {amount, ...}

    static const rt::FieldList& fields();
};

}  // namespace game
