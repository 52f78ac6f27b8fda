#include "services/assets/RawAssets.h"

#include "data/formats/AssetBundle.h"
#include "data/formats/CompressedTexture.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "services/assets/AssetNames.h"
#include "services/assets/Checksums.h"
#include "services/assets/Pictures.h"

#include <pugixml.hpp>

namespace game {
namespace {

using namespace std::string_view_literals;

constexpr int DEEPEST_BUNDLE = 4;

enum class Format { Sound, Picture, Font, Bundle, Compressed, Bytes };

constexpr std::pair<std::string_view, Format> FORMATS[] = {
    {"mpeg", Format::Sound},    {"mp3", Format::Sound},       {"jpg", Format::Picture},
    {"jpeg", Format::Picture},  {"png", Format::Picture},     {"gif", Format::Picture},
    {"webp", Format::Picture},  {"ttf", Format::Font},        {"otf", Format::Font},
    {"zlib", Format::Bundle},   {"zobj", Format::Compressed}, {"zxml", Format::Compressed},
    {"zz", Format::Compressed},
};

Format formatOf(std::string_view extension) {
    for (const auto& [known, format] : FORMATS)
        if (known == extension) return format;
    return Format::Bytes;
}

std::string lowerCase(std::string text) {
    for (char& letter : text) letter = char(std::tolower(std::uint8_t(letter)));
    return text;
}

std::string_view withoutByteOrderMark(std::string_view bytes) {
    for (const std::string_view mark :
         {"\0\0\xfe\xff"sv, "\xff\xfe\0\0"sv, "\xef\xbb\xbf"sv, "\xfe\xff"sv, "\xff\xfe"sv})
        if (bytes.starts_with(mark)) return bytes.substr(mark.size());
    return bytes;
}

XmlDocument parseXml(const RawFile& file) {
    auto document = std::make_shared<pugi::xml_document>();
    const pugi::xml_parse_result result =
        document->load_buffer(file.bytes.view().data(), file.bytes.view().size());
    if (result) return document;
    const auto line = 1 + std::ranges::count(file.bytes.view().substr(0, result.offset), '\n');
    throw rt::LoadError(file.source + ":" + std::to_string(line) + ": " + result.description());
}

// Unpacks one file, and the bundles in it.
class Unpacker {
public:
    Unpacked take() { return std::move(_unpacked); }

    void open(RawFile file, const std::string& bundle) {
        try {
            switch (formatOf(file.extension)) {
            case Format::Sound: return keep(file, bundle, rt::Sound::fromMp3(file.stored, file.source));
            case Format::Picture:
                return keep(file, bundle, textureOfPicture(std::string(file.bytes), file.scale, file.source));
            case Format::Font:
                checkFontTables(file.bytes, file.source);
                return keep(file, bundle, FontFile{file.bytes});
            case Format::Bundle: return openBundle(file);
            case Format::Compressed: file.bytes = inflate(file); return sniff(file, bundle);
            case Format::Bytes: return sniff(file, bundle);
            }
        } catch (const rt::LoadError& error) {
            complain("IO error: ", error.what());
        }
    }

private:
    void keep(const RawFile& file, const std::string& bundle, auto content) {
        _unpacked.assets.push_back({file.name, bundle, std::move(content)});
    }

    void complain(const char* kind, const std::string& what) { _unpacked.damage.push_back(kind + what); }

    // The limit applies to the sum of everything in the file, because many small members could fill the
    // memory, too.
    void spend(std::size_t bytes, const RawFile& file) {
        if (bytes > _bytesLeft) throw rt::LoadError(file.source + ": unpacks to more than any real file");
        _bytesLeft -= bytes;
    }

    std::string inflate(const RawFile& file) {
        std::string bytes = rt::uncompress(file.bytes, file.source, _bytesLeft);
        spend(bytes.size(), file);
        return bytes;
    }

    void sniff(RawFile& file, const std::string& bundle) {
        if (rt::isCompressedTexture(file.bytes))
            return keep(file, bundle, textureOfPicture(std::string(file.bytes), file.scale, file.source));
        const bool isXml = byteArrayStartsWith(file.bytes, '<');
        const bool isJson = byteArrayStartsWith(file.bytes, '{') || byteArrayStartsWith(file.bytes, '[');
        try {
            if (isXml) return keep(file, bundle, parseXml(file));
            if (isJson)
                return keep(file, bundle, rt::parseJson(withoutByteOrderMark(file.bytes), file.source));
            if (file.extension == "xml")
                complain("Could not parse XML: ", file.source + ":1: it begins with no element");
            keep(file, bundle, std::string(file.bytes));
        } catch (const rt::LoadError& error) {
            complain(isXml ? "Could not parse XML: " : "Could not parse JSON: ", error.what());
        }
    }

    void openBundle(const RawFile& bundle) {
        if (_depth == DEEPEST_BUNDLE)
            throw rt::LoadError(bundle.source + ": bundles lie too deep in each other");
        const auto members = rt::readAssetBundle(bundle.bytes, bundle.source);
        for (const rt::UnpackedMember& member : members)
            spend(sizeof(Asset) + member.bytes.view().size(), bundle);
        ++_depth;
        for (const rt::UnpackedMember& member : members)
            if (!member.name.empty()) openMember(member, bundle);
        --_depth;
    }

    void openMember(const rt::UnpackedMember& member, const RawFile& bundle) {
        RawFile file{.source = bundle.source + ", member " + member.name,
                     .name = member.name,
                     .extension = member.type,
                     .bytes = member.bytes,
                     .scale = getScale(member.name).value_or(1),
                     .stored = member.stored};
        if (member.bytes) return open(std::move(file), bundle.name);
        if (lowerCase(member.type) == "json") return keep(file, bundle.name, member.value);
        complain("IO error: ", file.source + ": holds no bytes");
    }

    Unpacked _unpacked;
    std::size_t _bytesLeft = rt::MAX_UNCOMPRESSED_SIZE;
    int _depth = 0;
};

}  // namespace

Unpacked processRawAsset(RawFile file) {
    file.extension = lowerCase(file.extension);
    Unpacker unpacker;
    unpacker.open(std::move(file), "");
    return unpacker.take();
}

bool byteArrayStartsWith(std::string_view bytes, char first) {
    bytes = withoutByteOrderMark(bytes);
    const std::size_t significant = bytes.find_first_not_of("\0\t\n\r "sv);
    return significant != bytes.npos && bytes[significant] == first;
}

}  // namespace game
