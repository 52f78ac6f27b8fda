#pragma once

#include "board/definitions/LevelDef.h"

// Summarises the records of "board_aiFinishedOneGame" for one level, as text and as CSV tables.
namespace game::AIResults {

using Games = std::vector<rt::Value>;

std::string summaryText(const LevelDef&, const Games&, double seconds);
std::string levelTable(const LevelDef&, const Games&);
std::string summaryHeader(const LevelDef& first);
std::string summaryRow(const LevelDef&, const Games&);
std::optional<std::vector<int>> starThresholds(const Games&);  // no value if no game was won

}  // namespace game::AIResults
