#pragma once
#include "data/Record.h"

namespace game {

// A gift that this device put into the player's inbox by itself, such as the one that came with a reminder.
struct UserMessageVO {
    std::string id, sender, type, giftId;
    std::string giftType;  // see AbstractMessage.h
    std::string body;
    rt::Value data;  // {amount, ...}

    static const rt::FieldList& fields();
};

}  // namespace game
