#pragma once
#include "data/Value.h"

#include <optional>

namespace game::LevelConverter {

// Converts a level of the foreign format, which stores each object in its cell, to a level record of ours.
// Empty for a mode that we do not have.
std::optional<rt::Value> QZConvert(const rt::Value& level, int id);

}  // namespace game::LevelConverter
