/*
 * Listens on the shared dispatcher and turns start notices into a call on the root screen. A bare
 * request is first sent on as START_GAME with an empty definition, so both ways of starting end in
 * the same handler.
 */
#include "standin/MatchStarter.h"

#include "app/NotificationType.h"
#include "app/ServicesManager.h"
#include "app/screens/RootScreen.h"
#include "app/screens/UIManager.h"
#include "level/StartGameDef.h"
#include "levels/LevelDictionary.h"
#include "player/User.h"

namespace game {

MatchStarter& Singleton::matchStarter() {
    return service<MatchStarter>();
}

void MatchStarter::init() {
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(bus, NotificationType::REQUEST_START_GAME,
       [] { Singleton::notificationDispatcher().send(NotificationType::START_GAME, {}); });
    on(bus, NotificationType::START_GAME, [](const StartGameDef& start) {
        const LevelDef* current = BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
        // A level in the notice wins over the player's current one. If the dictionary has no
        // current level either, nothing starts.
        if (const LevelDef* level = start.levelDef ? &*start.levelDef : current)
            Singleton::uiManager().rootScreen()->startGame(*level, start.replay);
    });
}

}  // namespace game
