#pragma once
#include <optional>
#include <string_view>

namespace game {

// The line in the log by which support finds what a player was given. Rewards write their own; code that
// gives goods without a reward must write it.
struct GrantAudit {
    std::string_view source, type, name;
    int before = 0, after = 0;     // how much of it the player held
    std::optional<double> amount;  // promised amount; empty: the difference, if there is one
    std::string_view kind = "earnedItem";

    void log() const;
};

}  // namespace game
