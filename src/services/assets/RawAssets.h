// Turns the bytes of a file into the assets in it.
#pragma once
#include "data/SharedBytes.h"
#include "data/Value.h"
#include "runtime/paint/Texture.h"
#include "runtime/sound/Sound.h"

#include <variant>

namespace pugi {
class xml_document;
}

namespace game {

using XmlDocument = std::shared_ptr<const pugi::xml_document>;

struct FontFile {
    rt::SharedBytes bytes;
};

struct RawFile {
    std::string source;  // for error messages
    std::string name;
    std::string extension;
    rt::SharedBytes bytes;
    float scale = 1;
    // The same content as `bytes`, for sounds. If the file is in an uncompressed bundle, `stored` is a part
    // of the bundle itself, but `bytes` is a part of an unpacked copy. So sounds keep no copy in memory.
    rt::StoredBytes stored = bytes;
};

struct Asset {
    std::string name;
    std::string bundle;  // empty if the asset has a file of its own
    std::variant<rt::Texture, rt::Sound, XmlDocument, rt::Value, FontFile, std::string> content;
};

struct Unpacked {
    std::vector<Asset> assets;
    std::vector<std::string> damage;  // an error message for each damaged asset
};

// The extension decides how a file is read. Plain bytes that look like JSON or XML are parsed. For a bundle,
// the result has all its members.
Unpacked processRawAsset(RawFile);

// Ignores a byte-order mark, white space and zeros before the first character.
bool byteArrayStartsWith(std::string_view bytes, char);

}  // namespace game
