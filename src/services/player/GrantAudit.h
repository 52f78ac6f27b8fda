#pragma once
#include <optional>
#include <string_view>

namespace game {

// A line in the log from which support can tell what a player was given. Rewards write it themselves; code
// that gives goods without a reward must write it.
struct GrantAudit {
    std::string_view source, type, name;
    int before = 0, after = 0;     // the player's balance
    std::optional<double> amount;  // the promised amount; if empty, the difference
    std::string_view kind = "earnedItem";

    void log() const;
};

}  // namespace game
