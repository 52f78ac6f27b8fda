#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace rt {

// The bytes of a file. A mapped file stays on the disk and takes memory only for what is read; it keeps its
// content even if another file has taken its place since (see Folder::write).
class FileBytes {
public:
    FileBytes(std::string bytes) : _held(std::move(bytes)) {}
    static std::optional<FileBytes> map(const std::string& path);  // nothing if it cannot be read
    FileBytes(FileBytes&& other) noexcept
        : _held(std::move(other._held)), _mapped(std::exchange(other._mapped, {})) {}
    FileBytes& operator=(FileBytes other) noexcept {
        std::swap(_held, other._held);
        std::swap(_mapped, other._mapped);
        return *this;
    }
    ~FileBytes();

    std::string_view view() const { return _mapped.data() ? _mapped : std::string_view(_held); }
    operator std::string_view() const { return view(); }
    std::string take() && { return _mapped.data() ? std::string(_mapped) : std::move(_held); }
    void lookAway() const;  // releases the memory until the next read

private:
    std::string _held;
    std::string_view _mapped;
};

}  // namespace rt
