#include "app/GameCommandDispatcher.h"

#include "app/ServicesManager.h"
#include "app/Singleton.h"

namespace game {

GameCommandDispatcher& Singleton::gameCommandDispatcher() {
    return servicesManager().getService<GameCommandDispatcher>();
}

void GameCommandDispatcher::executeCommand(const GameCommand& command) {
    send(GameCommandEvent{rt::Name::of(command.name)}, command);
}

}  // namespace game
