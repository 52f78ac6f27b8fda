// A good that the game has given, as its audit tells it
#pragma once
#include <optional>
#include <string>

namespace journey {

struct Grant {
    // "earned-coins(stop7_reward, currency, 10, 90, 100, coins)"; none for a line of another form.
    static std::optional<Grant> readFrom(std::string_view auditLine);

    std::string source, type;
    int amount = 0;             // that was to be given
    int before = 0, after = 0;  // what the player had of it
    std::string name;
};

}  // namespace journey
