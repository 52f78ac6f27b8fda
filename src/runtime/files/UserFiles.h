// Files anywhere on the machine, by their full path: what a developer picks in a file dialog.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace rt {

// Off screen it lies in the storage folder, so that no test reads or writes among the user's own files.
std::string documentsFolder();

std::optional<std::string> readTextFile(const std::string& path);  // without a byte-order mark
// Afterwards the file is wholly old or wholly new.
[[nodiscard]] std::error_code writeTextFile(const std::string& path, std::string_view text);

inline std::string fileNameOf(std::string_view path) {
    return std::string(path.substr(path.rfind('/') + 1));
}

}  // namespace rt
