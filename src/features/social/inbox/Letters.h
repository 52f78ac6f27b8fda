#pragma once
#include "features/social/inbox/AbstractMessage.h"

namespace rt {
class Image;
}

// How a message reads, in the inbox page and in the mail list.
namespace game::Letters {

bool isGift(const AbstractMessage&);  // or a wish for a heart; other letters are only read
// A heart that finds no room would be lost: then the player is told, and the letter stays.
bool mustWait(const AbstractMessage&);
bool canBeAnswered(const AbstractMessage&);  // a wish waits until its sender may have a heart again
std::size_t count();                         // letters that can be answered
// A first name. Once the player has signed out no friend is known, and any letter is "A friend"'s.
std::string senderOf(const AbstractMessage&);
std::string textOf(const AbstractMessage&);
std::string_view iconOf(const AbstractMessage&);
void showPortrait(const AbstractMessage&, rt::Image&);  // the sender's picture may arrive later

}  // namespace game::Letters
