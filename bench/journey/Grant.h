// A gift to the player, read from the game's audit log
#pragma once
#include <optional>
#include <string>

namespace journey {

struct Grant {
    // "earned-coins(stop7_reward, currency, 10, 90, 100, coins)"; none for a line of another form.
    static std::optional<Grant> readFrom(std::string_view auditLine);

    std::string source, type;
    int amount = 0;             // what was to be given
    int before = 0, after = 0;  // the player's balance
    std::string name;
};

}  // namespace journey
