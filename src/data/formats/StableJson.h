#pragma once

#include "data/Value.h"

namespace rt {

// The form of the tools' files: a member or an element a line, four spaces a level, names in the order of
// their characters. The same document always gives the same text.
std::string toStableJson(const Value&);

}  // namespace rt
