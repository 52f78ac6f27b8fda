#pragma once
#include "data/Record.h"

namespace game {

// A letter that the game itself puts into the player's inbox. It holds the gift of a notification that the
// player has opened on the phone.
struct UserMessageVO {
    std::string id, sender, type, giftId;
    std::string giftType;  // see AbstractMessage.h
    std::string body;
    rt::Value data;  // {amount, ...}

    static const rt::FieldList& fields();
};

}  // namespace game
