#pragma once

#include "data/Value.h"

namespace rt {

// The developers' tools save documents in this form: one member or element on each line, four spaces for each
// level, members sorted by name. The same document always gives the same text.
std::string toStableJson(const Value&);

}  // namespace rt
