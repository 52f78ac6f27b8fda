#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/bus/GameCommand.h"

namespace game {

// A command is sent as a message with the command's name, such as GameCommandEvent{"autoplay"}.
using GameCommandEvent = rt::Message<GameCommand>;

class GameCommandDispatcher : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GameCommandDispatcher";

    void executeCommand(const GameCommand&);
    void executeCommandFromString(std::string_view text) { executeCommand(GameCommand::fromString(text)); }
};

}  // namespace game
