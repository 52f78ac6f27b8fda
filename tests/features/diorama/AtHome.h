#pragma once

#include "data/formats/Json.h"
#include "features/diorama/DioramaControllers.h"
#include "features/navigation/UIManager.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "support/Player.h"

namespace test::diorama {

inline const char* const TIMED_FORM = R"({"dioramaProgression": {"enabled": false}})";

inline int stars() {
    return game::Singleton::user().getCurrencyBalance("stars");
}

inline void setStars(int amount) {
    game::DioramaProgressionPersistence::getInstance().setUserStars(amount);
}

inline void comeHomeAgain(Game& game) {
    game::Singleton::uiManager().resetMainScreen();
    game.waitUntil([&game] { return game.shows("MainMapHUD"); });
}

// Writes the progress into the save: the scenes before `scene` are complete, and `scene` has its first
// stickers.
inline void progressTo(int scene, int stickers, int starsLeft = 0) {
    game::DioramaControllers::make().dev->goToDiorama(scene);
    const auto all = game::DioramaControllers::make();
    all.contentUnlock->saveNewContentSeen();
    setStars(1000);
    for (int i = 0; i < stickers; ++i)
        all.diorama->markStickerAsPlaced(all.diorama->unlockStickerCurrentDiorama());
    setStars(starsLeft);
}

inline void arriveAt(Game& game, int scene, int stickers, int starsLeft = 0) {
    game.toHub(24);
    progressTo(scene, stickers, starsLeft);
    comeHomeAgain(game);
    game.wait(5);
}

}  // namespace test::diorama
