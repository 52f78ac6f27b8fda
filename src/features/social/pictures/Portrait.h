#pragma once
#include "features/social/data/SocialDataManager.h"
#include "runtime/display/Image.h"

namespace game {

std::string firstWordOf(std::string_view name);

namespace Portrait {

// Puts the friend's picture in the place of the image's drawing, once it is there.
void show(const Friend&, rt::Image&);
std::string_view frameFor(const Friend&);  // a friend keeps the same one

}  // namespace Portrait
}  // namespace game
