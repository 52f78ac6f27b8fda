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
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/TestBoard.h"
#include "support/Tutorials.h"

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

// The lesson is already chosen when the popup opens, but begins only when the board has come.
constexpr std::string_view A_LESSON = R"({"lesson": {"type": "level", "level": 24,
    "start_trigger": {"origin": "notification", "name": "board_boardSlideInComplete"},
    "steps": [{"commands": ["showOverlay -type board -objects [\"3_3\"]"],
               "next_trigger": {"origin": "notification", "name": "tap"}}]}})";
constexpr std::string_view A_CARD = R"({"24": {"ftue": "lineMatchFtue"}})";

void buy(Player& game, const std::string& slot) {
    game.press(slot);
    game.press("PurchaseItemPopUp/Buy_button");
    if (!game.waitFor("bundle_medium/purchaseButton", 1)) return;
    game.press("bundle_medium/purchaseButton");  // the coins were too few
    game.press("PhoneSheet/pay");
    game.press("PurchaseCompletePopup/buybutton");
}

TEST(BoostersBeforeALevel, each_is_used_in_the_level_before_which_it_is_bought) {
    struct Popup {
        std::string name, tryAgain;
        std::vector<std::string> boosters;
    };
    const Popup POPUPS[]{
        {"PregameRevampPopup/", "replayButton", {"plus_extra_moves", "rainbow", "butterfly"}},
        {"PregameRevampPopup/", "replayButton", {"plus_extra_moves", "rainbow_double", "x_breaker"}},
        {"RegularPlayLevelPopup/", "containerButtonReplay", {"plus_extra_moves", "rainbow", "butterfly"}}};
    struct Explanation {
        std::string_view lessons, cards, button;
    };
    const Explanation EXPLANATIONS[]{
        {"{}", "{}", ""}, {"{}", A_CARD, "lineMatchFtue/continue"}, {A_LESSON, "{}", "tutorial_button"}};

    for (const auto& [popup, tryAgain, boosters] : POPUPS)
        for (const auto& [lessons, cards, button] : EXPLANATIONS) {
            const bool isOlder = popup.starts_with("Regular");
            Player game({.documents = {{"FirstTryWinConfig", rt::Value::object({{"enabled", !isOlder}})}}});
            game.toHub(24);
            loadTutorials(lessons);
            Singleton::bootstrapConfig().store("FTUEConfig",
                                               rt::Value::object({{"levels", rt::parseJson(cards)}}));
            LevelDef& level = *BootstrapConfig::getLevelDictionary().find(24);
            level.pregame_boosters = boosters;
            game.press("nextLevelButton");
            for (const char* attempt : {"the first try", "a retry"}) {
                SCOPED_TRACE(popup + boosters.back() + " on " + attempt + ", then " + std::string(button));
                for (std::size_t i = 0; i < boosters.size(); ++i)
                    buy(game, popup + (isOlder ? "booster_instance_" + std::to_string(i) : boosters[i]));
                game.press(popup + "button_next");
                if (!button.empty()) game.press(button);
                game.waitForTheBoard();
                game.wait(1);
                EXPECT_EQ(game.board().matchManager().moveLeft(), level.moves() + 5);
                for (const std::string& booster : boosters) {
                    const auto pieces = GameObjectUtil::findAll(rt::Name::of(booster), game.board()).size();
                    EXPECT_EQ(pieces, booster == "plus_extra_moves" ? 0 : 1) << booster;
                    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, booster), 2) << booster;
                    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, booster, -2);
                }
                game.swipeOnce();
                game.waitForTheBoard();
                game.board().matchManager().forceLose();
                game.giveUp();
                game.press(tryAgain);
            }
        }
}

}  // namespace
}  // namespace test
