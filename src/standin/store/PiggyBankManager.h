#pragma once
#include "runtime/core/Object.h"

namespace game {

struct LevelDef;

// The piggy bank is off.
class PiggyBankManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PiggyBankManager";
    int getScoreByLevel(const LevelDef&) const { return 0; }
    bool enabled() const { return false; }
    void onLevelWin(const LevelDef&) {}
};

}  // namespace game
