#pragma once
#include "features/social/inbox/AbstractMessage.h"

namespace rt {
class Image;
}

// The texts of a message, in the inbox page and in the mail list.
namespace game::Letters {

bool isGift(const AbstractMessage&);  // also true for a friend's wish; false for a letter that is only read
// True for a heart while the player's own hearts are full or endless; a popup then tells the player so.
bool mustWait(const AbstractMessage&);
bool canBeAnswered(const AbstractMessage&);  // false for a wish of a friend who already got today's heart
std::size_t count();                         // letters that can be answered
// The friend's first name, or "A friend" if the friend is not known, for example after signing out.
std::string senderOf(const AbstractMessage&);
std::string textOf(const AbstractMessage&);
std::string_view iconOf(const AbstractMessage&);
void showPortrait(const AbstractMessage&, rt::Image&);  // the sender's picture may arrive later

}  // namespace game::Letters
