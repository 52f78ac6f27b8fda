#include "server/Content.h"

#include "data/formats/Json.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace server {

Content::Content(std::string folder) : _folder(std::move(folder)) {
    std::error_code noSuchFolder;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(_folder, noSuchFolder))
        if (entry.is_regular_file()) _paths.insert(entry.path().lexically_relative(_folder));
}

std::optional<std::string> Content::file(const std::string& path) const {
    if (!_paths.contains(path)) return std::nullopt;
    std::ifstream stream(_folder + "/" + path, std::ios::binary);
    if (!stream) return std::nullopt;
    return (std::ostringstream() << stream.rdbuf()).str();
}

const rt::Value& Content::document(const std::string& name) {
    if (const auto known = _documents.find(name); known != _documents.end()) return known->second;
    const auto json = file(name + ".json");
    return _documents[name] = json ? rt::parseJson(*json, name + ".json") : rt::Value();
}

void Content::setDocument(const std::string& name, rt::Value document) {
    _documents[name] = std::move(document);
    _derived.clear();
}

void Content::forgetDocuments() {
    _derived.clear();
    std::erase_if(_paths, [](const std::string& path) {
        return path.ends_with(".json") && path.find('/') == path.npos;
    });
}

}  // namespace server
