#include "services/bus/GameCommandDispatcher.h"

#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

GameCommandDispatcher& Singleton::gameCommandDispatcher() {
    return servicesManager().getService<GameCommandDispatcher>();
}

void GameCommandDispatcher::executeCommand(const GameCommand& command) {
    send(GameCommandEvent{rt::Name::of(command.name)}, command);
}

}  // namespace game
