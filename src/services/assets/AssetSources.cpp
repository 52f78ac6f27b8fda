#include "services/assets/AssetSources.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/assets/DLC.h"
#include "services/assets/FileDownloader.h"
#include "services/assets/PictureFiles.h"

namespace game {
namespace {

struct Place {
    rt::Folder folder;
    std::string_view path;
};

Place placeOf(std::string_view source) {
    constexpr std::string_view FILE = "file:/";
    if (!source.starts_with(FILE)) return {rt::runtime().package(), source};
    source.remove_prefix(FILE.size());
    while (source.starts_with('/')) source.remove_prefix(1);
    return {rt::Folder("/", rt::Folder::Access::ReadOnly), source};
}

}  // namespace

bool isRemoteSource(std::string_view source) {
    return source.starts_with("http://") || source.starts_with("https://");
}

bool isFolderSource(std::string_view source) {
    const auto [folder, path] = placeOf(source);
    return folder.isFolder(path);
}

std::vector<std::string> listSources(std::string_view source) {
    const auto [folder, path] = placeOf(source);
    const std::string prefix = std::string(source) + (source.ends_with('/') ? "" : "/");
    std::vector<std::string> sources;
    for (const std::string& name : folder.list(path))
        if (!name.starts_with('.')) sources.push_back(prefix + name);
    return sources;
}

std::optional<std::string> readSource(std::string_view source) {
    const auto [folder, path] = placeOf(source);
    return folder.read(path);
}

std::optional<rt::FileBytes> openSource(std::string_view source) {
    const auto [folder, path] = placeOf(source);
    return rt::FileBytes::map(folder.resolve(path).value_or(""));
}

std::optional<std::string> findContent(std::string_view path) {
    try {
        if (auto source = DLC::resolvePath(path, DLC::Prefer::Downloaded)) return source;
    } catch (const NativeError&) {
        // If the downloader fails, only shipped files are used.
    }
    const auto shipped = FileDownloader::obtainFile(std::string(path));
    return shipped.exists() ? std::optional(shipped.path) : std::nullopt;
}

std::vector<std::string> listContent(std::string_view folder) {
    try {
        if (auto sources = DLC::getDirectoryListing(folder); !sources.empty()) return sources;
    } catch (const NativeError&) {
        // If the downloader fails, only shipped files are used.
    }
    return listSources(folder);
}

}  // namespace game
