// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// No rule ever passes.
class CriteriaManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CriteriaManager";
    bool active() const { return true; }
    // The extra data of the rule that passes; absent if none does.
    rt::Value isValidCriteria(std::string_view objectType, std::string_view key) const {
        return passing[objectType][key];
    }

    rt::Value passing;  // for a test
};

}  // namespace game
