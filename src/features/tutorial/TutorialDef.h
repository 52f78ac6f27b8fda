// The records of "TutorialConfig"; content/config/tutorial/README.md explains how to write one.
#pragma once
#include "data/Record.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/GameCommand.h"

namespace game {

struct TutorialTrigger {
    static constexpr std::string_view NOTIFICATION = "notification", BOARD = "board";
    static constexpr std::string_view ANIMATION_MANAGER = "animation_manager";
    static constexpr std::string_view COMMAND = "command", TUTORIAL = "tutorial";
    static constexpr rt::Name IMMEDIATE = "immediate";

    std::string origin;
    rt::Name name;

    bool isImmediate() const { return origin == TUTORIAL && name == IMMEDIATE; }
    static const rt::FieldList& fields();
};

// The base class holds what is reported to the analytics.
struct TutorialStepDef : TutorialStep {
    std::string type;
    std::vector<GameCommand> commands;
    std::optional<TutorialTrigger> next_trigger;  // no trigger: the tutorial ends after the commands

    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

struct TutorialDef {
    std::string id;
    int numericId = 0;
    std::string type;
    int level = 0;
    bool forced = false;  // starts even if this level's lesson is marked as done
    bool useFTWStarsAsAmountForRewards = true;
    std::vector<TutorialStepDef> steps;
    TutorialTrigger start_trigger, complete_trigger;
    rt::Value rewards = rt::Value::array();
    rt::Value extraData = rt::Value::object();

    static const rt::FieldList& fields();
};

}  // namespace game
