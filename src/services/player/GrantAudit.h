#pragma once
#include <optional>
#include <string_view>

namespace game {

// The line in the log by which support finds what a player was given. The rewards leave theirs; whoever gives
// goods without one sees to it here.
struct GrantAudit {
    std::string_view source, type, name;
    int before = 0, after = 0;     // how much of it the player held
    std::optional<double> amount;  // that was promised; else what has come, if anything has
    std::string_view kind = "earnedItem";

    void log() const;
};

}  // namespace game
