/*
 * Sets up the named scenes of the boosters gallery. An Exhibit holds a name and a function that
 * drives a Player to the state to be shown; some also carry options such as config documents, a
 * settling time or the developer flag. Several build on withFullBar, which starts level 12 through
 * playWith and then stocks the bar. The functions reach the running game through Singleton and the
 * test bus.
 */
#include "board/session/Board.h"
#include "features/boosters/Toys.h"
#include "features/level/boosters/BoostPreGameElement.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/level/screen/GameMainScreen.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/player/User.h"
#include "support/Gallery.h"
#include "support/ModeLevels.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

// Leaves column_breaker on the bar without giving it a count, so the bar mixes slots stocked here
// with one that is not.
void withFullBar(Player& game) {
    playWith(game, {"single_block_breaker", "row_breaker", "column_breaker", "swap_anywhere"});
    Singleton::user().adjustBooster(User::BOOSTER, "single_block_breaker", 3);
    Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 12);
    Singleton::user().adjustBooster(User::BOOSTER, "swap_anywhere", 1);
}

const Exhibit BAR{"bar", withFullBar};

// Same steps as the plain bar; only the seasonal_skin document differs, so the two scenes can be
// compared directly.
const Exhibit CHRISTMAS{
    "christmas", withFullBar, {.documents = {{"FeaturesConfig", R"({"seasonal_skin": "christmas2020"})"}}}};

const Exhibit IN_HAND{"in_hand", [](Player& game) {
                          withFullBar(game);
                          game.tap("boostSlot3");
                          // The second tap goes to a fixed point, so a change of layout can make
                          // it miss.
                          game.tap({320, 760});
                      }};

// The allowance leaves out the type because playWith adds it. The level lends these boosters, so
// no user counts are set here.
const Exhibit TOYS{"toys", [](Player& game) {
                       playWith(
                           game, {"bomb_breaker", "bonus_detonator", "shuffle_booster", "undo_move_spam"},
                           R"({"boosters": {"bomb_breaker": 3, "bonus_detonator": 3, "shuffle_booster": 3,
                                    "undo_move_spam": 3}, "uses_per_move": 3})");
                   }};

const Exhibit AGAINST_A_BOSS{"against_a_boss", [](Player& game) {
                                 LevelDef level = readLevel(test::bossLevel());
                                 level.boosters = {"single_block_breaker", "row_breaker", "column_breaker"};
                                 game.toHub(6);
                                 play(game, level);
                                 game.wait(3);
                                 // Stocked before the tap, so that row_breaker already has a count
                                 // when the slot is touched.
                                 Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 3);
                                 game.tap("boostSlot1");
                             }};

const Exhibit MASCOT{
    "mascot",
    [](Player& game) {
        withFullBar(game);
        // movesLeft has to match activationMove in the document below; both are 5.
        test::bus().send(NotificationType::LEMUR, rt::Value::object({{"movesLeft", 5}}));
    },
    {.documents = {{"QoLConfig", R"({"lemur": {"enabled": true, "minLevel": 1, "activationMove": 5,
                          "showLemur": true, "timeIn": 0.4, "timeOut": 0.3, "duration": 1, "shake": 6,
                          "xPositionPercent": 0.95, "yPositionPercent": 0.85, "yInitialPositionPercent": 1.2}})"}},
     .settleSeconds = 1}};

const Exhibit SPEED_UP{"speed_up",
                       [](Player& game) {
                           withFullBar(game);
                           // Forced on the match manager, so no moves have to be played out first.
                           game.board().matchManager().forceFanfare();
                       },
                       {.documents = {{"QoLConfig", R"({"speedKing": {"enabled": true, "speed": 3}})"},
                                      {"FirstTryWinConfig", R"({"enabled": false})"}}}};

const Exhibit PICKER{"picker", [](Player& game) {
                         playWith(game, {});
                         // The time is in milliseconds: 7'500'000 is 2 hours and 5 minutes. Both
                         // boosters are stocked before the picker is added, and they are the two
                         // defaults it offers for an empty LevelDef.
                         Singleton::unlimitedBoosterManager().grant("rainbow", 7'500'000);
                         Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "plus_extra_moves", 12);
                         GameMainScreen::instance()->add<PreLevelBoosters>(LevelDef()).setPosition(28, 300);
                         GameMainScreen::instance()->add<BoostPreGameElement>().setPosition(40, 100);
                     }};

const Exhibit BATCH{"batch", [](Player& game) {
                        game.toHub(12);
                        // The flags go in before START_GAME, so the level starts with them already
                        // set.
                        SessionFlagsVO& session = Singleton::sessionFlags();
                        session.aiMode = session.aiManyMode = true;
                        session.aiManyAmount = 200;
                        test::bus().send(NotificationType::START_GAME,
                                         {*BootstrapConfig::getLevelDictionary().find(2)});
                        game.waitFor("cancelAI");
                    }};

const Exhibit DEVELOPER{"developer_menu",
                        [](Player& game) {
                            withFullBar(game);
                            game.tap("Dev Tool");
                        },
                        {.developer = true}};

}  // namespace
