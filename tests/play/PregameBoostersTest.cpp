// Covers PregameSupplier.
#include "board/model/GameObjectUtil.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/round/BoardLink.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

TEST(BoostersBeforeALevel, the_chosen_one_leaves_the_stock_and_a_win_streak_adds_its_own_for_free) {
    test::Game game;
    game.toHub();
    User& user = Singleton::user();
    user.adjustBooster(User::PREGAME_BOOSTER, "rainbow", 3);
    const int stock = user.getBooster(User::PREGAME_BOOSTER, "rainbow");
    Singleton::service<ChosenBoosters>().choose("rainbow");
    Singleton::eventManager().activate(
        EventDef::from(rt::parseJson(R"({"id": "streak", "type": "WSE", "winstreak":
        {"goals": [{"amount": 2, "rewards": [{"name": "rainbow", "amount": 2}, {"name": "coins"}]}]}})")));
    user.setEventProgress(rt::Value::object({{"id", "streak"}, {"currentProgress", 2}}));

    const auto link = rt::make<BoardLink>();
    const auto rainbowsAtTheStart = [&link] {
        link->loadLevel(readLevel(board("rrgrb/ybypo").randomRefill().level()));
        link->start();
        link->controller().advanceTime();
        return GameObjectUtil::findAll(GameObjectType::RAINBOW, link->controller().board()).size();
    };
    EXPECT_EQ(rainbowsAtTheStart(), 3);
    EXPECT_EQ(user.getBooster(User::PREGAME_BOOSTER, "rainbow"), stock - 1);
    EXPECT_EQ(Singleton::service<BoosterManager>().preGameBoostersUsed, 1);
    EXPECT_TRUE(Singleton::service<ChosenBoosters>().types().empty());

    Singleton::eventManager().activate(EventDef{.id = "side_trip", .countsWinstreak = false});
    Singleton::sessionFlags().minimapCurrentFlow = "side_trip";
    EXPECT_EQ(rainbowsAtTheStart(), 0);
}

}  // namespace
}  // namespace test
