#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/level/popups/after/RetryRevampPopup.h"
#include "features/level/screen/ConfirmQuitGamePopUp.h"
#include "features/level/screen/SkipButtonPopup.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const LevelDef& level(int id) {
    return *BootstrapConfig::getLevelDictionary().find(id);
}

const Exhibit BEFORE{"before_a_level", [](Player& game) {
                         game.toHub(12);
                         game.press("nextLevelButton");
                     }};

const Exhibit START{"start_slider",
                    [](Player& game) {
                        game.toLevel(6);
                        game.waitToSee("LevelStartSlider");
                    },
                    {.settleSeconds = 1}};

const Exhibit BOARD{"board", [](Player& game) {
                        game.toLevel(12);
                        game.waitForTheBoard();
                    }};

const Exhibit QUIT{"quit", [](Player& game) {
                       game.toLevel(3);
                       game.waitForTheBoard();
                       game.open<ConfirmQuitGamePopUp>();
                   }};

const Exhibit SKIP{"skip", [](Player& game) {
                       game.toLevel(3);
                       game.waitForTheBoard();
                       game.open<SkipButtonPopup>([] {});
                   }};

void winLevel6(Player& game, int unlockedLevel) {
    game.toHub(unlockedLevel);
    for (const char* count : {"statsAttempts", "firstWinAttempt"})
        Singleton::user().setLevelValue(count, 6, 1);
    RoundRecord::begin(level(6));
    game.open<PostGameRevampPopup>(LevelResult{level(6), 12400, 3});
}

const Exhibit WON{"won", [](Player& game) { winLevel6(game, 6); }, {.settleSeconds = 6}};
const Exhibit WON_AGAIN{"won_again", [](Player& game) { winLevel6(game, 9); }, {.settleSeconds = 6}};

const Exhibit RETRY{"retry", [](Player& game) {
                        game.toHub(6);
                        Singleton::user().setLevelValue("statsAttempts", 6, 1);
                        game.open<RetryRevampPopup>(level(6));
                    }};

}  // namespace
