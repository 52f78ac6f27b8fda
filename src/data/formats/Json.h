#pragma once
#include "data/Value.h"

#include <iosfwd>
#include <optional>

namespace rt {

// No document that comes from outside nests deeper, so code that walks a document may use recursion.
inline constexpr int MAX_NESTING = 128;

// Throws a LoadError such as "levels/007.json:12:5: Missing a colon after a name of object member."
Value parseJson(std::string_view text, std::string_view sourceName = "JSON");
std::optional<Value> tryParseJson(std::string_view text);

enum class JsonLayout { Compact, Pretty };
enum class KeyOrder { Document, Sorted };

// Absent, NaN and the infinities are written as null.
std::string toJson(const Value&, JsonLayout = JsonLayout::Compact, KeyOrder = KeyOrder::Document);

std::ostream& operator<<(std::ostream&, const Value&);

}  // namespace rt
