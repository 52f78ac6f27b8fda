// An asset bundle is one zlib stream of three AMF3 arrays: its members' types, names and payloads.
#pragma once
#include "data/Value.h"
#include "data/formats/StoredBytes.h"

#include <vector>

namespace rt {

struct BundleMember {
    std::string type;  // as a file's extension: "png", "mp3", "json"
    std::string name;
    Value payload;  // the bytes as a text; for "json" any value
};

std::string writeAssetBundle(const std::vector<BundleMember>&);

struct UnpackedMember {
    std::string type;
    std::string name;
    SharedBytes bytes;   // a file's bytes: a part of the unpacked bundle
    StoredBytes stored;  // the same bytes, read straight from the stream if the stream is uncompressed
    Value value;         // a document, which has no `bytes`
};

// Throws a LoadError that names the source.
std::vector<UnpackedMember> readAssetBundle(SharedBytes stream, std::string_view sourceName);

}  // namespace rt
