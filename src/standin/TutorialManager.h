/*
 * Accepts the tutorial and narration calls without acting on them. Since isRunning is false at all
 * times, code that waits for a tutorial to end can go straight on.
 */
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
    bool isRunning() const { return false; }
};

class UINarrationManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UINarrationManager";

    void reset() {}
};

}  // namespace game
