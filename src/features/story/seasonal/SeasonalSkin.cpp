#include "features/story/Narrative.h"
#include "services/Singleton.h"
#include "ui/boardview/sprites/GameSpriteMap.h"

namespace game {

std::string GameSpriteMap::seasonalSkin() {
    return Singleton::seasonalNarrativeManager().getSeasonalSkin();
}

}  // namespace game
