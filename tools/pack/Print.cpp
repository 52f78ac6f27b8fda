#include "Print.h"

#include "data/Errors.h"
#include "data/formats/Amf3.h"
#include "data/formats/AssetBundle.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"

namespace pack {
namespace {

std::string sizeAsText(std::string_view bytes) {
    return std::to_string(bytes.size()) + " bytes\n";
}

std::string recordsAsText(std::string_view bytes, const std::string& name) {
    std::string text;
    for (const rt::Value& record : rt::readAmf3Sequence(rt::uncompress(bytes, name), name))
        text += rt::toJson(record, rt::JsonLayout::Pretty) + '\n';
    return text;
}

std::string bundleAsText(std::string_view bytes, const std::string& name) {
    std::string text;
    for (const rt::UnpackedMember& member : rt::readAssetBundle(std::string(bytes), name)) {
        text += member.name + " (" + member.type + "): ";
        text += member.bytes ? sizeAsText(member.bytes) : rt::toJson(member.value) + '\n';
    }
    return text;
}

}  // namespace

std::string packedFileAsText(const fs::path& path) {
    const auto bytes = readFile(path);
    if (!bytes) throw rt::LoadError(path.string() + ": cannot be read");
    const std::string extension = path.extension();
    if (extension == ".data" || extension == ".zobj") return recordsAsText(*bytes, path);
    if (extension == ".zlib") return bundleAsText(*bytes, path);
    if (extension == ".xml" || extension == ".json") return *bytes;
    return sizeAsText(*bytes);
}

}  // namespace pack
