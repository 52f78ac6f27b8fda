// Files anywhere on the machine, by their full path: what a developer picks in a file dialog.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace rt {

// The user's Documents folder; off screen, one in the game's storage, so that tests do not touch the user's.
std::string documentsFolder();

std::optional<std::string> readTextFile(const std::string& path);  // without a byte-order mark
// Afterwards the file is wholly old or wholly new.
[[nodiscard]] std::error_code writeTextFile(const std::string& path, std::string_view text);

inline std::string fileNameOf(std::string_view path) {
    return std::string(path.substr(path.rfind('/') + 1));
}

}  // namespace rt
