// How expressions convert values from one type to another. An absent value is "undefined".
#pragma once
#include "data/Value.h"

#include <optional>

namespace game::gs::Coercions {

bool isInteger(const rt::Value&);  // whole and within 32 bits, however it is written
inline bool isFloating(const rt::Value& value) {
    return value.isNumber() && !isInteger(value);
}
std::int32_t wrapped(double);  // wraps round at 32 bits
double toNumber(const rt::Value&);
std::string toText(const rt::Value&);
std::size_t lengthOf(std::string_view text);  // in 16-bit units

// There are three rules for what is true, and the server's texts rely on each.
bool isTruthy(const rt::Value&);        // for `and` and `or`: every text except the empty one
bool toBoolean(const rt::Value&);       // for operators: also not "no" and "false", in any case
bool isTrueAsResult(const rt::Value&);  // for a whole expression: also the empty text, but not "0"

bool equals(const rt::Value& left, const rt::Value& right);  // 0 == null, but null != 0

}  // namespace game::gs::Coercions
