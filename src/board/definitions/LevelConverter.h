#pragma once
#include "data/Value.h"

#include <optional>

namespace game::LevelConverter {

// A level of the foreign format, which keeps its objects in their cells, as a level record of ours.
// None for a mode that we do not have.
std::optional<rt::Value> QZConvert(const rt::Value& level, int id);

}  // namespace game::LevelConverter
