// For tests of what others do while a tutorial is on.
#pragma once
#include <initializer_list>
#include <string_view>

namespace test {

void loadTutorials(std::string_view entries);  // JSON, in place of the packaged ones: id -> tutorial
void beginTutorial(std::initializer_list<std::string_view> commands = {});  // its one step stays
void endTutorial();

}  // namespace test
