#pragma once
#include <string>
#include <vector>

namespace rt {

// Throws a std::runtime_error if one of these files and folders belongs to another user, who could read and
// change the player's data. The first path is the folder that holds the others. Files of root are accepted if
// they are open to us. A program that runs as root only logs a warning, since that is usual in a container.
void requireOwnFiles(const std::vector<std::string>& paths);

}  // namespace rt
