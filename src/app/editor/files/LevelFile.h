// The text of a level file: {level id: level}.
#pragma once

#include "data/Value.h"

#include <optional>

namespace game::LevelFile {

// Returns the levels of a document, with "numericId" set to the id of each. Throws a LoadError that names the
// place if a record is no level, or if a level does not fit on a board.
rt::Value checked(const rt::Value& document, const std::string& origin);

// Returns the text of a level file, in the usual format of our tools. But if `oldText` is a single level,
// laid out by hand with a line for each row of the board, the result is `oldText` with only the changed
// fields rewritten.
std::string textOf(const rt::Value& levels, const std::optional<std::string>& oldText);

}  // namespace game::LevelFile
