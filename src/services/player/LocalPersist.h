// STAND-IN
#pragma once
#include "data/Record.h"
#include "runtime/core/Object.h"

#include <map>
#include <string>

namespace game {

// What stays on this device. What the particles have learned, and the levels won in a row.
struct LocalData {
    std::map<std::string, int> particleOptimizer;
    int winStreak = 0;
    std::vector<rt::Value> pendingRewards;  // granted, but not shown yet

    static const rt::FieldList& fields();
};

class LocalPersist : public rt::Object {
public:
    static constexpr rt::Name NAME = "LocalPersist";

    LocalData localData() const;
    void setLocalData(const LocalData&);
};

}  // namespace game
