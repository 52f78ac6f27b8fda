// AMF3, the binary form of documents in bundles, level files and saves.
#pragma once
#include "data/Value.h"

#include <optional>
#include <vector>

namespace rt {

// Both throw a LoadError that names the source and the byte. Typed objects and dictionaries are read as plain
// objects, vectors as arrays, dates as milliseconds, byte arrays and XML as texts.
Value readAmf3(std::string_view bytes, std::string_view sourceName = "AMF3");
std::vector<Value> readAmf3Sequence(std::string_view bytes, std::string_view sourceName = "AMF3");

// The three arrays of an asset bundle. Its files may be large, and are not copied.
struct Amf3Bundle {
    struct Payload {
        std::optional<std::string_view> bytes;  // set for a byte array or a text
        Value value;                            // anything else
    };
    Value types, names;
    std::vector<Payload> payloads;
};
Amf3Bundle readAmf3Bundle(std::string_view bytes, std::string_view sourceName = "AMF3");

// Several documents may be written into one file, one after another; `readAmf3Sequence` reads them all.
std::string writeAmf3(const Value&);
std::string writeAmf3Payloads(std::span<const Value>);  // an array whose texts are written as byte arrays

}  // namespace rt
