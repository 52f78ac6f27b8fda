// For tests of how other features behave during a tutorial.
#pragma once
#include "runtime/display/Geometry.h"

#include <initializer_list>
#include <string_view>
#include <vector>

namespace test {

void loadTutorials(std::string_view entries);  // JSON, in place of the packaged ones: id -> tutorial
void beginTutorial(std::initializer_list<std::string_view> commands = {});  // its only step never ends
void endTutorial();
// The middle of each thing that the tutorial lets the player touch: two cells to swap, or one to tap.
std::vector<rt::Point> openInTheTutorial();

}  // namespace test
