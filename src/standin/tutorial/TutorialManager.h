#pragma once
#include "runtime/core/Object.h"

namespace game {

// No tutorial ever runs.
class TutorialManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "TutorialManager";

    void init() {}
    void forceOnStartLevel() {}
    void complete(std::string_view /*type*/) {}
    void checkAvailableTutorial(std::string_view /*type*/) {}
    bool hasTutorial(std::string_view name) const { return tutorials.has(name); }
    rt::Value getFTUETutorial(int levelId) const {
        return tutorials["FTUE_LEVEL_" + std::to_string(levelId)];
    }
    std::string_view runningType() const { return {}; }
    bool isRunning() const { return false; }

    rt::Value tutorials;  // by name; for a test
};

class UINarrationManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UINarrationManager";

    void reset() {}
};

}  // namespace game
