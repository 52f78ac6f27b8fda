// STAND-IN
#pragma once
#include "runtime/core/Object.h"
#include "services/analytics/TrackingManager.h"

#include <set>

namespace game {

// No tutorial ever runs.
class TutorialManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "TutorialManager";

    void init() {}
    void reset() {}
    void forceOnStartLevel() {}
    void onMapReady(rt::Action done) { done(); }
    void complete(std::string_view /*type*/) {}
    void checkAvailableTutorial(std::string_view /*type*/) {}
    bool hasTutorial(std::string_view name) const { return tutorials.has(name); }
    rt::Value getFTUETutorial(int levelId) const {
        return tutorials["FTUE_LEVEL_" + std::to_string(levelId)];
    }
    std::string_view runningType() const { return {}; }
    int getTrackingId() const { return 0; }
    std::optional<TutorialStep> currentStep() const { return {}; }
    bool isRunning() const { return running; }
    bool started() const { return isRunning(); }
    bool active() const { return showsStep; }

    // For a test.
    rt::Value tutorials;  // by name
    bool running = false, showsStep = false;
};

// The dark sheet of a tutorial, with holes over the cells that may be touched. It is never drawn.
class UIOverlayManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UIOverlayManager";

    bool canSwipeObjects(const std::string& from, const std::string& to) const {
        return openCells.empty() || (openCells.contains(from) && openCells.contains(to));
    }

    bool _allowSettings = false;
    std::set<std::string> openCells;  // "3_0"; none: there is no sheet
};

class UINarrationManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UINarrationManager";

    void reset() {}
};

}  // namespace game
