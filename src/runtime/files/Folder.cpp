#include "runtime/files/Folder.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace rt {
namespace {

namespace fs = std::filesystem;

const std::error_code REFUSED = std::make_error_code(std::errc::permission_denied);

std::error_code lastError() {
    return {errno, std::generic_category()};
}

class OpenFile {
public:
    OpenFile(const std::string& path, int flags, mode_t rights = 0)
        : _descriptor(open(path.c_str(), flags | O_CLOEXEC, rights)) {}
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() {
        if (_descriptor >= 0) close(_descriptor);
    }

    std::optional<std::string> readAll() const {
        struct stat status;
        if (fstat(_descriptor, &status) != 0 || !S_ISREG(status.st_mode)) return std::nullopt;
        std::string bytes(std::size_t(status.st_size), '\0');
        for (std::size_t done = 0; done < bytes.size();) {
            const ssize_t count = ::read(_descriptor, bytes.data() + done, bytes.size() - done);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return std::nullopt;
            done += std::size_t(count);
        }
        return bytes;
    }

    std::error_code writeAll(std::string_view bytes) const {
        if (_descriptor < 0) return lastError();
        while (!bytes.empty()) {
            const ssize_t count = ::write(_descriptor, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) return lastError();
            bytes.remove_prefix(std::size_t(count));
        }
        return sync();
    }

    std::error_code sync() const { return fsync(_descriptor) == 0 ? std::error_code() : lastError(); }

private:
    int _descriptor;
};

}  // namespace

std::optional<std::string> Folder::resolve(std::string_view path) const {
    const fs::path relative(path);
    const bool escapes = relative.is_absolute() || path.find('\0') != path.npos ||
                         std::find(relative.begin(), relative.end(), "..") != relative.end();
    if (escapes || _root.empty()) return std::nullopt;
    return path.empty() ? _root : (_root / relative).string();
}

std::optional<std::string> Folder::resolveForChange(std::string_view path) const {
    return _access != Access::ReadOnly && !path.empty() ? resolve(path) : std::nullopt;
}

bool Folder::exists(std::string_view path) const {
    std::error_code ignored;
    return fs::exists(resolve(path).value_or(""), ignored);
}

bool Folder::isFolder(std::string_view path) const {
    std::error_code ignored;
    return fs::is_directory(resolve(path).value_or(""), ignored);
}

std::vector<std::string> Folder::list(std::string_view path) const {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(resolve(path).value_or(""), error), end; !error && entry != end;
         entry.increment(error))
        names.push_back(entry->path().filename());
    std::ranges::sort(names);
    return names;
}

std::optional<std::string> Folder::read(std::string_view path) const {
    return OpenFile(resolve(path).value_or(""), O_RDONLY | O_NONBLOCK).readAll();
}

std::uint64_t Folder::freeSpace() const {
    // If the folder does not exist yet, the free space is that of the nearest folder above it.
    std::error_code error;
    for (fs::path path = fs::absolute(_root, error); !path.empty(); path = path.parent_path()) {
        const fs::space_info space = fs::space(path, error);
        if (!error) return space.available;
        if (!path.has_relative_path()) break;
    }
    return 0;
}

std::error_code Folder::write(std::string_view path, std::string_view bytes) const {
    const auto target = resolveForChange(path);
    if (!target) return REFUSED;
    const fs::path parent = fs::path(*target).parent_path();
    const std::string temporary = *target + ".tmp";

    std::error_code error;
    fs::create_directories(parent, error);
    unlink(temporary.c_str());  // a file left by a crash may have other permissions
    const mode_t rights = _access == Access::OwnersAlone ? 0600 : 0644;
    if (!error) error = OpenFile(temporary, O_WRONLY | O_CREAT | O_TRUNC, rights).writeAll(bytes);
    if (!error) fs::rename(temporary, *target, error);
    if (error)
        unlink(temporary.c_str());
    else
        OpenFile(parent, O_RDONLY | O_DIRECTORY).sync();
    return error;
}

std::error_code Folder::rename(std::string_view from, std::string_view to) const {
    const auto source = resolveForChange(from), target = resolveForChange(to);
    if (!source || !target) return REFUSED;
    std::error_code error;
    fs::create_directories(fs::path(*target).parent_path(), error);
    if (!error) fs::rename(*source, *target, error);
    return error;
}

std::error_code Folder::remove(std::string_view path) const {
    const auto target = resolveForChange(path);
    if (!target) return REFUSED;
    std::error_code error;
    fs::remove_all(*target, error);
    return error;
}

void Folder::closeToOthers(std::string_view path) const {
    std::error_code ignored;
    if (const auto target = resolveForChange(path))
        fs::permissions(*target, fs::perms::group_all | fs::perms::others_all, fs::perm_options::remove,
                        ignored);
}

FolderLock::FolderLock(const std::string& folder) {
    std::error_code ignored;
    // Other users must not read the secret key in this folder, by which the server recognises the player.
    if (fs::create_directories(folder, ignored)) fs::permissions(folder, fs::perms::owner_all, ignored);
    _descriptor = open((folder + "/.lock").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    _takenByAnother = _descriptor >= 0 && flock(_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (_descriptor >= 0) close(_descriptor);
}

std::string userDataFolder(std::string_view name) {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return fs::path(data) / name;
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share" / name;
}

std::string folderNearProgram(std::string_view name) {
    std::error_code error;
    for (fs::path path = fs::read_symlink("/proc/self/exe", error); path.has_relative_path();) {
        path = path.parent_path();
        if (fs::is_directory(path / name, error)) return path / name;
    }
    return {};
}

}  // namespace rt
