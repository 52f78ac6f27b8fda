#pragma once
#include "runtime/display/DisplayObject.h"

namespace game {

// A few words in the brass letters of the logo. They are made from text, not from a picture, so that they are
// in the player's language.
rt::Ref<rt::DisplayObject> letterCallout(std::string_view text);

// Drawing these letters takes long. Call this while a level loads, so that the callout does not stall a
// frame.
void prepareCallout(std::string_view text);

}  // namespace game
