#pragma once
#include "runtime/display/DisplayObject.h"

namespace game {

// A few words in the brass letters of the logo. Callouts are lettered, not drawn, so that they speak
// the player's language.
rt::Ref<rt::DisplayObject> letterCallout(std::string_view text);

// Such letters take long to make. Made while a level loads, they do not stall the frame in which they are
// needed.
void prepareCallout(std::string_view text);

}  // namespace game
