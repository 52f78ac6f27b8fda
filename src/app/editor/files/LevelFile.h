// The text of a level file: {level id: level}.
#pragma once

#include "data/Value.h"

#include <optional>

namespace game::LevelFile {

// Returns the levels of a document, each with its id as its number. If one of them is no level, or does not
// fit on a board, this throws a LoadError that names the place.
rt::Value checked(const rt::Value& document, const std::string& origin);

// Returns the text in the tools' stable form. Exception: if the old file holds only this level, laid out by
// hand with a line for each row of the board, its layout is kept, and so is every line of a member that has
// not changed.
std::string textOf(const rt::Value& levels, const std::optional<std::string>& oldText);

}  // namespace game::LevelFile
