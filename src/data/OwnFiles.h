#pragma once
#include <string>
#include <vector>

namespace rt {

// Throws a std::runtime_error if one of these files and folders, the first of which holds the others, is
// another user's, who may have written what we would find there and could read what we kept. What root left
// there is no stranger's, but must be open to us. Root himself is only warned, since in a container that is
// often so.
void requireOwnFiles(const std::vector<std::string>& paths);

}  // namespace rt
