#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace rt {

// A folder that the game reads from or writes to. Paths are relative and use "/"; one that is absolute or
// contains ".." is refused.
class Folder {
public:
    enum class Access { ReadOnly, ReadWrite, OwnersAlone };  // OwnersAlone: closed to other users
    Folder(std::string root, Access access) : _root(std::move(root)), _access(access) {}

    const std::string& root() const { return _root; }
    std::optional<std::string> resolve(std::string_view path) const;  // the path on this machine

    bool exists(std::string_view path) const;
    bool isFolder(std::string_view path) const;
    std::vector<std::string> list(std::string_view path = "") const;  // names, sorted
    std::optional<std::string> read(std::string_view path) const;
    std::uint64_t freeSpace() const;

    // Each returns the error, if any. A write makes the folders that it needs and goes through a temporary
    // file, sync and rename: afterwards the file is wholly old or wholly new.
    [[nodiscard]] std::error_code write(std::string_view path, std::string_view bytes) const;
    [[nodiscard]] std::error_code rename(std::string_view from, std::string_view to) const;
    std::error_code remove(std::string_view path) const;  // also a folder with all that it holds
    void closeToOthers(std::string_view path) const;      // for a file or folder that exists already

private:
    std::optional<std::string> resolveForChange(std::string_view path) const;

    std::string _root;
    Access _access;
};

// Locks a folder against a second copy of the program, for as long as this object lives. Where no lock is
// possible, as in a read-only folder, it does nothing.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

    bool isTakenByAnother() const { return _takenByAnother; }

private:
    int _descriptor = -1;
    bool _takenByAnother = false;
};

// The player's folder for a program: $XDG_DATA_HOME/<name>, or ~/.local/share/<name>.
std::string userDataFolder(std::string_view name);

// The folder of that name beside the running program or above it; empty if there is none.
std::string folderNearProgram(std::string_view name);

}  // namespace rt
