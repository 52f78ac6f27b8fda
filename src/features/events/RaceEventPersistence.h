// STAND-IN
#pragma once
#include "runtime/core/Object.h"

#include <optional>

namespace game {

// No race is on.
class RaceEventPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "RaceEventPersistence";
    bool isInProgress() const { return false; }
    struct Standing {
        std::int64_t startTime = 0;
        int round = 0, winStreak = 0, difficultyModifier = 0;
    };
    std::optional<Standing> standing() const { return {}; }  // in the race that is in progress
    bool isRoundActive() const { return roundActive; }
    bool getIntroSeen() const { return introSeen; }
    int playerPosition() const { return 0; }  // 0 leads
    std::int64_t roundStartTime() const { return 0; }
    std::optional<std::int64_t> timeUntilABotReaches(double /*progress*/) const {
        return {};
    }  // from the round's start
    int amountOfLevels() const { return 0; }
    int getUserLevelsBeaten() const { return _levelsBeaten; }
    int getUserLevelsBeatenSeen() const { return 0; }
    void setUserLevelsBeaten(int levels) { _levelsBeaten = levels; }

    bool roundActive = false, introSeen = false;  // for a test

private:
    int _levelsBeaten = 0;
};

}  // namespace game
