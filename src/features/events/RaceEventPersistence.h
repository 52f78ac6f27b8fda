// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No race is on.
class RaceEventPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "RaceEventPersistence";
    bool isInProgress() const { return false; }
    bool isRoundActive() const { return false; }
    int amountOfLevels() const { return 0; }
    int getUserLevelsBeaten() const { return _levelsBeaten; }
    void setUserLevelsBeaten(int levels) { _levelsBeaten = levels; }

private:
    int _levelsBeaten = 0;
};

}  // namespace game
