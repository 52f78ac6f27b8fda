// The client's own printf, for formats and values that come from data: %s %d %f %o %x, a width and a
// precision, "%(name)s" for a member of the first argument, and %D %m %Y %y %H %I %M %S %p %c for a moment in
// milliseconds since 1970. A missing argument or null is read as an empty text. "%%" is not an escape:
// "100%%" stays as it is, and "%%d" gives a percent sign and a number.
#pragma once
#include "data/Value.h"

#include <array>

namespace game::gs {

std::string vsprintf(std::string_view format, std::span<const rt::Value> arguments);

template <class... Arguments> std::string sprintf(std::string_view format, const Arguments&... arguments) {
    return gs::vsprintf(format, std::array<rt::Value, sizeof...(Arguments)>{rt::Value(arguments)...});
}

}  // namespace game::gs
