// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No race is on.
class RaceEventPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "RaceEventPersistence";
    bool isInProgress() const { return false; }
    bool isRoundActive() const { return roundActive; }
    bool getIntroSeen() const { return introSeen; }
    int amountOfLevels() const { return 0; }
    int getUserLevelsBeaten() const { return _levelsBeaten; }
    int getUserLevelsBeatenSeen() const { return 0; }
    void setUserLevelsBeaten(int levels) { _levelsBeaten = levels; }

    bool roundActive = false, introSeen = false;  // for a test

private:
    int _levelsBeaten = 0;
};

}  // namespace game
