#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace pack {

namespace fs = std::filesystem;

std::optional<std::string> readFile(const fs::path&);

// Replaces the file atomically: a reader gets the old one or the new one, whole. Throws `rt::LoadError`.
void replaceFile(const fs::path&, std::string_view bytes);

// Waits until no other process holds the lock of that name.
class FileLock {
public:
    explicit FileLock(const fs::path&);
    FileLock(const FileLock&) = delete;
    ~FileLock();

private:
    int _descriptor;
};

}  // namespace pack
