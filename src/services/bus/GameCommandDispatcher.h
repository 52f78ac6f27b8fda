#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/bus/GameCommand.h"

namespace game {

// The bus of the text commands. A command goes out under its name:
// `on(Singleton::gameCommandDispatcher(), GameCommandEvent{"setLife"}, [this](const GameCommand& command) {`
using GameCommandEvent = rt::Message<GameCommand>;

class GameCommandDispatcher : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GameCommandDispatcher";

    void executeCommand(const GameCommand&);
    void executeCommandFromString(std::string_view text) { executeCommand(GameCommand::fromString(text)); }
};

}  // namespace game
