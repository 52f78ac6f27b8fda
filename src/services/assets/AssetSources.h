// A source is a path in the package, "file:" followed by an absolute path, or a web address.
#pragma once
#include <optional>
#include <string>
#include <vector>

namespace game {

bool isRemoteSource(std::string_view source);
bool isFolderSource(std::string_view source);

std::vector<std::string> listSources(std::string_view folder);  // in order, without hidden ones
std::optional<std::string> readSource(std::string_view source);

}  // namespace game
