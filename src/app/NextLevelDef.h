#pragma once
#include <optional>
#include <string>

namespace game {

// What "nextLevel" tells of the level that was just finished.
struct NextLevelDef {
    std::optional<std::string> source;  // empty for a regular level, else its event; absent without a level
};

}  // namespace game
