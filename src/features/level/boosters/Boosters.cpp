#include "features/level/boosters/Boosters.h"

#include "board/session/GameController.h"
#include "services/Singleton.h"

namespace game {

void BoosterManager::selectBooster(rt::Name type) {
    _selected = type;
    Singleton::gameController().board().boosterSelected = !type.empty();
    Singleton::gameController().clickSelector().reset();
}

rt::Name BoosterManager::currentBooster() const {
    return Singleton::gameController().board().boosterSelected ? _selected : rt::Name();
}

}  // namespace game
