// How expressions take one kind of value for another. An absent value is "undefined".
#pragma once
#include "data/Value.h"

#include <optional>

namespace game::gs::Coercions {

bool isInteger(const rt::Value&);  // whole and within 32 bits, however it was written
inline bool isFloating(const rt::Value& value) {
    return value.isNumber() && !isInteger(value);
}
std::int32_t wrapped(double);  // wraps round at 32 bits
double toNumber(const rt::Value&);
std::string toText(const rt::Value&);
std::size_t lengthOf(std::string_view text);  // in 16-bit units

// There are three rules for what counts as true, and the server's texts rely on each.
bool isTruthy(const rt::Value&);        // of `and` and `or`: every text but the empty one
bool toBoolean(const rt::Value&);       // of the operators: nor "no" and "false", in any case
bool isTrueAsResult(const rt::Value&);  // of a whole expression: also the empty text, but not "0"

bool equals(const rt::Value& left, const rt::Value& right);  // 0 == null, but null != 0

}  // namespace game::gs::Coercions
