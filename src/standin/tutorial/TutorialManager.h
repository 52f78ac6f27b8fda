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
    bool hasTutorial(std::string_view /*name*/) const { return false; }
    rt::Value getFTUETutorial(int /*levelId*/) const { return {}; }
    std::string_view runningType() const { return {}; }
    bool isRunning() const { return false; }
};

class UINarrationManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UINarrationManager";

    void reset() {}
};

}  // namespace game
