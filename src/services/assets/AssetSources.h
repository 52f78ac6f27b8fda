// A source is a path in the package, "file:" followed by an absolute path, or a web address.
#pragma once
#include <optional>
#include <string>
#include <vector>

namespace game {

bool isRemoteSource(std::string_view source);
bool isFolderSource(std::string_view source);

std::vector<std::string> listSources(std::string_view folder);  // sorted, without hidden files
std::optional<std::string> readSource(std::string_view source);

// Finds a file of the game's content by its path in the package. A downloaded file replaces the shipped file
// of the same path. If the downloader fails, the shipped file is used.
std::optional<std::string> findContent(std::string_view path);
std::vector<std::string> listContent(std::string_view folder);

}  // namespace game
