#pragma once
#include "runtime/core/Object.h"

namespace game {

struct GameCommand;

// Runs the step commands that draw nothing, and saves the last level whose lesson is done.
class TutorialCommandManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "TutorialCommandManager";
    static constexpr std::string_view NOTIFICATION = "notification", BOARD = "board";
    static TutorialCommandManager& instance();

    void execute(const GameCommand&);
    void executeCommandFromString(std::string_view command);
    void resumeWhatWasPaused();

private:
    void build() override;
    void setPaused(bool);

    bool _paused = false;
};

}  // namespace game
