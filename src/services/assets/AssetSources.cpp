#include "services/assets/AssetSources.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"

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

}  // namespace game
