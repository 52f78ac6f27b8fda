// How expressions convert values from one type to another. An absent value is "undefined".
#pragma once
#include "data/Value.h"

#include <optional>

namespace game::gs::Coercions {

bool isInteger(const rt::Value&);  // whole and within 32 bits, even if written as 3.0
inline bool isFloating(const rt::Value& value) {
    return value.isNumber() && !isInteger(value);
}
std::int32_t wrapped(double);  // wraps round at 32 bits
double toNumber(const rt::Value&);
std::string toText(const rt::Value&);
std::size_t lengthOf(std::string_view text);  // in 16-bit units

// Three different rules decide whether a value is true, and the server's expressions rely on all of them.
bool isTruthy(const rt::Value&);        // for and(), or() and campaigns: every text except "" is true
bool toBoolean(const rt::Value&);       // for operators: "", "no" and "false" are false, also in capitals
bool isTrueAsResult(const rt::Value&);  // for a whole expression: "" is true; "0", "no" and "false" are false

bool equals(const rt::Value& left, const rt::Value& right);  // 0 == null, but null != 0

}  // namespace game::gs::Coercions
