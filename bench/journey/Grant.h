// A gift to the player, read from the game's audit log
#pragma once
#include <optional>
#include <string>

namespace journey {

struct Grant {
    // Reads a line such as "earned-coins(stop7_reward, currency, 10, 90, 100, coins)". Returns nothing for
    // any other line.
    static std::optional<Grant> readFrom(std::string_view auditLine);

    std::string source, type;
    int amount = 0;             // what the game wanted to give
    int before = 0, after = 0;  // the player's balance
    std::string name;
};

}  // namespace journey
