#pragma once
#include <string_view>

namespace game {

// The line in the log by which support finds goods that came past the rewards, which leave one of their own.
struct GrantAudit {
    std::string_view source, type, name;
    int before = 0, after = 0;  // how much of it the player held

    void log() const;
};

}  // namespace game
