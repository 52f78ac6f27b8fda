#pragma once
#include "features/social/data/SocialDataManager.h"
#include "runtime/display/Image.h"

namespace game {

std::string firstWordOf(std::string_view name);

namespace Portrait {

// Replaces the image's placeholder with the friend's picture as soon as it is loaded.
void show(const Friend&, rt::Image&);
std::string_view frameFor(const Friend&);  // always the same frame for the same friend

}  // namespace Portrait
}  // namespace game
