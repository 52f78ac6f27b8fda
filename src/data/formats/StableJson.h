#pragma once

#include "data/Value.h"

namespace rt {

// The form of the tools' files: one member or element in each line, four spaces for each level, names in the
// order of their characters. The same document always gives the same text.
std::string toStableJson(const Value&);

}  // namespace rt
