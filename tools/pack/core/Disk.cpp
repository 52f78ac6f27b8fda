#include "core/Disk.h"

#include "data/Errors.h"

#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sys/file.h>
#include <unistd.h>

namespace pack {
namespace {

[[noreturn]] void cannotWrite(const fs::path& path) {
    throw rt::LoadError(path.string() + ": cannot be written: " + std::strerror(errno));
}

void makeFolderOf(const fs::path& path) {
    std::error_code seenWhenWriting;
    fs::create_directories(path.parent_path(), seenWhenWriting);
}

}  // namespace

std::optional<std::string> readFile(const fs::path& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    if (error) return std::nullopt;
    std::string bytes(size, 0);
    std::ifstream file(path, std::ios::binary);
    if (!file.read(bytes.data(), std::streamsize(size))) return std::nullopt;
    return bytes;
}

void replaceFile(const fs::path& path, std::string_view bytes) {
    makeFolderOf(path);
    const fs::path draft = path.parent_path() / (".draft" + std::to_string(gettid()));
    std::ofstream file(draft, std::ios::binary);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    file.close();
    if (!file || std::rename(draft.c_str(), path.c_str()) != 0) cannotWrite(path);
}

FileLock::FileLock(const fs::path& path) {
    makeFolderOf(path);
    _descriptor = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (_descriptor < 0) cannotWrite(path);
    flock(_descriptor, LOCK_EX);
}

FileLock::~FileLock() {
    close(_descriptor);
}

}  // namespace pack
