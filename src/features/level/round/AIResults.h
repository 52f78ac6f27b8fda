#pragma once

#include "board/definitions/LevelDef.h"

// Summarises the games that the AI player has played in one level, as text and as CSV tables. Each game is
// the record that was sent with "board_aiFinishedOneGame".
namespace game::AIResults {

using Games = std::vector<rt::Value>;

std::string summaryText(const LevelDef&, const Games&, double seconds);
std::string levelTable(const LevelDef&, const Games&);
std::string summaryHeader(const LevelDef& first);
std::string summaryRow(const LevelDef&, const Games&);
std::optional<std::vector<int>> starThresholds(const Games&);  // no value if no game was won

}  // namespace game::AIResults
