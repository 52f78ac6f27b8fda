#include "runtime/files/UserFiles.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"

namespace rt {
namespace {

constexpr std::string_view BYTE_ORDER_MARK = "\xef\xbb\xbf";

Folder folderOf(const std::string& path) {
    const std::size_t slash = path.rfind('/');
    return {slash == path.npos ? "." : path.substr(0, slash + 1), Folder::Access::ReadWrite};
}

}  // namespace

std::string documentsFolder() {
    if (const char* named = std::getenv("XDG_DOCUMENTS_DIR");
        named && *named && !runtime().options().offScreen)
        return named;
    const char* home = std::getenv("HOME");
    const bool isUsers = home && *home && !runtime().options().offScreen;
    return std::string(isUsers ? home : runtime().storage().root()).append("/Documents");
}

std::optional<std::string> readTextFile(const std::string& path) {
    std::optional<std::string> text = folderOf(path).read(fileNameOf(path));
    if (text && text->starts_with(BYTE_ORDER_MARK)) text->erase(0, BYTE_ORDER_MARK.size());
    return text;
}

std::error_code writeTextFile(const std::string& path, std::string_view text) {
    return folderOf(path).write(fileNameOf(path), text);
}

}  // namespace rt
