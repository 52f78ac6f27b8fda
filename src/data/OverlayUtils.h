// An overlay describes how to change one document into another, in the shape of the document itself
//
//     {"speed": 2}              sets; an object below a key is an overlay of what is there
//     {"=board": {...}}         replaces as a whole
//     {"-": ["old", "older"]}   deletes keys; of a list, {"-": 3} is the length to which it is cut
//     {"+": [7, 8]}             appends to a list, whose elements go by their numbers: {"0": 5}
//
// A key that itself begins with "\", "=" or "-" is written with a "\" in front.
#pragma once
#include "data/Value.h"

namespace rt::OverlayUtils {

constexpr std::string_view DELETE_KEY = "-";
constexpr std::string_view TRUNCATE_KEY = "-";
constexpr std::string_view APPEND_KEY = "+";
constexpr std::string_view REPLACEMENT_KEY = "=";

Value apply(Value base, const Value& overlay);  // ignores what does not fit the base

// Each level is an overlay where that is the shorter JSON, else a replacement. Both throw
// std::invalid_argument for a document that is missing.
Value constructOverlay(const Value& from, const Value& to);
int getOverlayCost(const Value& from, const Value& to);  // characters more than `to` itself would take

inline bool isObject(const Value& value) {
    return value.isObject();
}
std::string escapeKey(std::string_view);
std::string_view unescapeKey(std::string_view);

}  // namespace rt::OverlayUtils
