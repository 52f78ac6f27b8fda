#include "runtime/files/FileBytes.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace rt {

std::optional<FileBytes> FileBytes::map(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    struct stat status {};
    const bool isFile = fstat(file, &status) == 0 && S_ISREG(status.st_mode);
    const auto size = std::size_t(status.st_size);
    void* memory = isFile && size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    if (isFile && size == 0) return FileBytes("");
    if (memory == MAP_FAILED) return std::nullopt;
    FileBytes bytes("");
    bytes._mapped = {static_cast<const char*>(memory), size};
    return bytes;
}

FileBytes::~FileBytes() {
    if (_mapped.data()) munmap(const_cast<char*>(_mapped.data()), _mapped.size());
}

void FileBytes::lookAway() const {
    if (_mapped.data()) madvise(const_cast<char*>(_mapped.data()), _mapped.size(), MADV_DONTNEED);
}

}  // namespace rt
