#pragma once
#include <string>
#include <vector>

namespace rt {

// Throws a std::runtime_error if we cannot read one of these files and folders, or if it belongs to another
// user, who could read and change the player's data. The first path is the folder that holds the others.
// Files of root are accepted if we can read and write them. A program that runs as root, which is usual in a
// container, only logs a warning.
void requireOwnFiles(const std::vector<std::string>& paths);

}  // namespace rt
