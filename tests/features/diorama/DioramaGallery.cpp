#include "AtHome.h"
#include "features/diorama/page/DioramaNewContentPopup.h"
#include "features/diorama/page/DioramaRewardPopup.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/FTUEDiorama.h"
#include "features/tutorial/DioramaTutorialStep.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using namespace test::diorama;
using test::Exhibit, test::Player;

std::function<void(Player&)> scene(int id, int stickers, int starsLeft) {
    return [=](Player& game) {
        game.toHub(24);
        progressTo(id, stickers, starsLeft);
        comeHomeAgain(game);
    };
}

void tapThrough(Player& game) {
    for (int taps = 0; taps < 4; ++taps, game.wait(1.5))
        game.tap(rt::Point{game.stage().stageWidth() / 2, 320});
}

const test::ExhibitOptions BEFORE_THE_ARRIVAL{.settleSeconds = 0.9};
const test::ExhibitOptions TIMED{.documents = {{"FeaturesConfig", TIMED_FORM}}};

const Exhibit BARE_PIER{"pier_bare", scene(1, 0, 2)};
const Exhibit PIER{"scene_1", scene(1, 10, 0), BEFORE_THE_ARRIVAL};
const Exhibit ORCHARD{"scene_2", scene(2, 9, 4)};
const Exhibit LIGHTHOUSE{"scene_3", scene(3, 10, 0), BEFORE_THE_ARRIVAL};
const Exhibit MARKET{"scene_4", scene(4, 9, 9)};
const Exhibit BOATHOUSE{"scene_5", scene(5, 10, 0), BEFORE_THE_ARRIVAL};
const Exhibit POND{"scene_6", scene(6, 10, 0), BEFORE_THE_ARRIVAL};
const Exhibit CHEST_OF_STARS{"star_chest",
                             [](Player& game) {
                                 game.toHub(24);
                                 progressTo(6, 10);
                                 const DioramaControllers all = DioramaControllers::make();
                                 all.diorama->completeCurrentDiorama();
                                 std::ignore = all.diorama->claimPendingRewards();
                                 all.tutorial->setDLCTutorialSeen(false);
                                 comeHomeAgain(game);
                             },
                             {.settleSeconds = 6, .leave = tapThrough}};
const Exhibit COMPLETE{"scene_complete", scene(3, 10, 0), {.settleSeconds = 2.4}};
const Exhibit MISSING{"missing_scene",
                      [](Player& game) {
                          game.toHub(5);
                          DioramaTutorialPersistence::getInstance().setDLCTutorialSeen(false);
                      },
                      {.documents = {{"StickersConfig", R"({"stickers": {"di_pier_kite": "not_here"}})"}},
                       .settleSeconds = 5,
                       .leave = tapThrough}};

const Exhibit STICKER{"sticker_claim", [](Player& game) {
                          arriveAt(game, 2, 8, 6);
                          game.press("claimButton");
                      }};
const Exhibit CHEST{"chest", [](Player& game) {
                        game.toHub();
                        game.open<DioramaChestRewardPopup>(Rewards{rewardNamed("coins", 30)});
                    }};
const Exhibit HELP{"help", [](Player& game) {
                       game.toHub();
                       game.press("collectingButton");
                   }};
const Exhibit NEW_CONTENT{"new_content",
                          [](Player& game) {
                              game.toHub();
                              game.open<DioramaNewContentPopup>(DioramaControllers::make().contentUnlock);
                          },
                          {.settleSeconds = 4}};
const Exhibit DEVELOPER{"developer",
                        [](Player& game) {
                            game.toHub();
                            game.press("devToolMenu");
                        },
                        {.developer = true}};
const Exhibit WELCOME{"tutorial",
                      [](Player& game) {
                          game.toHub();
                          DioramaTutorialPersistence::getInstance().setUserType("new");
                          comeHomeAgain(game);
                          game.wait(1);
                      },
                      {.leave = tapThrough}};

const Exhibit TIMED_HOME{"timed_home", [](Player& game) { game.toHub(); }, TIMED};
const Exhibit TIMED_PACK{"timed_pack",
                         [](Player& game) {
                             game.toHub();
                             Singleton::user().addCurrency(4, "stars", User::Source::Earned);
                             game.waitToSee("packButton", 10);
                         },
                         {.documents = TIMED.documents, .leave = tapThrough}};
const Exhibit TIMED_MYSTERY_PACK{"timed_mystery_pack",
                                 [](Player& game) {
                                     game.toTitle();
                                     DioramaManager& manager = Singleton::dioramaManager();
                                     manager.unlockStickers(manager.getDioramaById(6)->stickers);
                                     manager.setCurrentDioramaId(6);
                                     Singleton::user().addCurrency(20, "stars", User::Source::Earned);
                                     game.toHub(24);
                                     game.waitToSee("packButton", 10);
                                 },
                                 {.documents = TIMED.documents, .leave = tapThrough}};
const Exhibit TIMED_HELP{"timed_help",
                         [](Player& game) {
                             game.toHub();
                             game.open<FTUEDioramaNoTutorial>();
                         },
                         TIMED};
const Exhibit TIMED_TOUR{"timed_tour",
                         [](Player& game) {
                             game.toHub(5);
                             game.open<FTUEDiorama>();
                             for (int page = 0; page < 8; ++page) game.press("buttonNext");
                         },
                         TIMED};

}  // namespace
