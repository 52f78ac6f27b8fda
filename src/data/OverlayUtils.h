// An overlay describes how to change one document into another, in the shape of the document itself
//
//     {"speed": 2}              sets "speed"
//     {"board": {"width": 9}}   sets only "width" in "board"
//     {"=board": {...}}         replaces "board" as a whole
//     {"-": ["old", "older"]}   deletes these keys; {"-": 3} shortens a list to three elements
//     {"+": [7, 8]}             appends to a list; {"0": 5} sets its first element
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

// Each changed member gets an overlay if that is shorter than its new value, else the new value. Both
// functions throw std::invalid_argument if a document is missing.
Value constructOverlay(const Value& from, const Value& to);
int getOverlayCost(const Value& from, const Value& to);  // about how much longer the overlay is than `to`

inline bool isObject(const Value& value) {
    return value.isObject();
}
std::string escapeKey(std::string_view);
std::string_view unescapeKey(std::string_view);

}  // namespace rt::OverlayUtils
