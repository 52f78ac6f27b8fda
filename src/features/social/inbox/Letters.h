#pragma once
#include "features/social/inbox/AbstractMessage.h"

namespace rt {
class Image;
}

// The texts of a message, in the inbox page and in the mail list.
namespace game::Letters {

bool isGift(const AbstractMessage&);  // false: a wish for a heart, or a letter that is only read
// True while there is no room for the heart, which would be lost. The player is told, and the letter stays.
bool mustWait(const AbstractMessage&);
bool canBeAnswered(const AbstractMessage&);  // a wish waits until its sender may have a heart again
std::size_t count();                         // letters that can be answered
// A first name. After signing out no friend is known, and every letter is from "A friend".
std::string senderOf(const AbstractMessage&);
std::string textOf(const AbstractMessage&);
std::string_view iconOf(const AbstractMessage&);
void showPortrait(const AbstractMessage&, rt::Image&);  // the sender's picture may arrive later

}  // namespace game::Letters
