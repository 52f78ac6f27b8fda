#pragma once
#include "data/Record.h"

namespace game {

// A condition on the player's progress, such as {"type": "unlocked_level", "condition": "ge", "value": 20}.
struct SimpleRequirement {
    std::string type;       // "current_level", "unlocked_level", "play_days" or "play_sessions"
    std::string condition;  // "e" and "ne" compare texts; "l", "g", "le" and "ge" compare numbers
    std::string value;

    void reset() { *this = {}; }
    static const rt::FieldList& fields();
};

namespace RequirementChecker {
bool canStart(const SimpleRequirement&);  // false if the type or the condition is unknown
}

}  // namespace game
