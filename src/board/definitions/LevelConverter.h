#pragma once
#include "data/Value.h"

#include <optional>

namespace game::LevelConverter {

// Converts a level of our other game, which stores each object in its cell, to a level record of this game.
// Empty for a mode that this game does not have.
std::optional<rt::Value> QZConvert(const rt::Value& level, int id);

}  // namespace game::LevelConverter
