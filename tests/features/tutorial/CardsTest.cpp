#include "board/session/Board.h"
#include "data/formats/Json.h"
#include "features/tutorial/FtueLocator.h"
#include "features/tutorial/awards/AwardBoosterFanfare.h"
#include "features/tutorial/awards/AwardBoostersFtue.h"
#include "features/tutorial/cards/CardPopup.h"
#include "features/tutorial/cards/MiniBoard.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/TutorialNotifications.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "support/Player.h"
#include "support/Services.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace test {
namespace {

using namespace game;
using namespace NotificationType;
using testing::ElementsAre, testing::IsEmpty;

TEST(CardLocator, gives_a_card_until_the_players_level_is_taught_and_in_the_help_always) {
    Services game;
    Singleton::bootstrapConfig().store("FTUEConfig", rt::parseJson(R"({"levels": {
        "3": {"ftue": "bossFtue"}, "4": {"ftue": "bossFtue", "showAlways": 1},
        "5": {"ftue": "bossFtue", "showAlways": "true"}, "6": {"ftue": "nobody"}}})"));
    using enum FtueLocator::Mode;
    const struct {
        int level, mark, award;
        const char* flow;
        FtueLocator::Mode mode;
        bool shown;
    } CASES[]{
        {3, 7, 7, "", FirstTime, true},      {3, 8, 0, "", FirstTime, false},
        {3, 0, 8, "", FirstTime, false},     {3, 0, 0, "river", FirstTime, false},
        {3, 8, 8, "river", HowToPlay, true}, {4, 8, 8, "river", FirstTime, true},
        {5, 8, 8, "", FirstTime, false},     {6, 0, 0, "", HowToPlay, false},
        {7, 0, 0, "", HowToPlay, false},
    };
    for (const auto& [level, mark, award, flow, mode, shown] : CASES) {
        Singleton::user().setTutorialLevelCompleted(mark);
        Singleton::user().setFtueAwardClaimed(award);
        RoundRecord{.level = 8, .place = *flow ? 0 : 8, .event = flow}.save();
        EXPECT_EQ(bool(FtueLocator::getFTUE(level, mode)), shown) << level << ", " << mark << ", " << award;
    }
}

class Cards : public testing::Test {
protected:
    Cards() {
        game.toLevel(3);
        game.waitForTheBoard();
        game.board().paused = true;
    }

    rt::Ref<CardPopup> show(std::string_view name) {
        const auto card = rt::make<CardPopup>(*CardPopup::kindNamed(name), Cell{7, 5}, CardPopup::Mode::Help);
        card->displayPopUp();
        return card;
    }
    // Lists the pictures on the small board with their cells. The number after "/" shows even small moves.
    std::multiset<std::string> picture() {
        std::multiset<std::string> things;
        walk(game.the<MiniBoard>("miniBoard").pictures(), [&](rt::DisplayObject& object, int) {
            const auto* image = dynamic_cast<rt::Image*>(&object);
            if (!image || image->alpha() == 0) return;
            things.insert(std::string(image->texture().name()) + " " +
                          std::to_string(std::lround(image->x() / 68 - 0.5f)) + "," +
                          std::to_string(std::lround(image->y() / 68 - 0.5f)) + "/" +
                          std::to_string(std::lround(image->x() + image->y() + 10 * image->scale())));
        });
        return things;
    }
    bool stands(std::string_view thing) {
        return std::ranges::any_of(picture(),
                                   [&](const std::string& each) { return each.starts_with(thing); });
    }

    Player game;
};

TEST_F(Cards, every_scene_comes_to_its_point_and_begins_again_from_the_same_picture) {
    const struct {
        const char* name;
        double loop;
        // A picture that is seen just before the loop repeats, as "name" or "name column,row". If null, no
        // picture is seen then.
        const char* endsWith;
        double stillAt = 0.45;
    } SCENES[]{
        {"simpleMatchFtue", 2},
        {"lineMatchFtue", 4.8},
        {"squareMatchFtue", 3.65, "purple_row_breaker 5,1"},
        {"xMatchFtue", 1.8, "red_x_breaker 4,2"},
        {"rainbowMatchFtue", 2.2, "rainbow 3,2"},
        {"CombinePowerupsFTUE", 1.8},
        {"Layer1BlockerFtue", 1.8},
        {"layer2PieTinsFtue", 3},
        {"Layer3BlockerFtue", 1.8, "sandwich_2 2,3"},
        {"muffinObstacleFtue", 1.8},
        {"MuffinLayer2Ftue", 2.2, "chocoB_06 4,1"},
        {"Ice2Ftue", 2.6},
        {"Ice3Ftue", 3.4},
        {"IceCubeFtue", 2.4},
        {"crackerFtue", 2, "capsule_1 1,1"},
        {"cracker2Ftue", 3.4, "capsule_2 1,1"},
        {"cracker3Ftue", 4.8, "capsule_3 1,1"},
        {"ThinWallFtue", 2.8, "green 2,2"},
        {"VineFtue", 4.2, "vine_005 3,1"},
        {"DirtFTUE", 2, "biscuit_dirt 3,1"},
        {"GutFtue", 2.8, "target_gut_rectangle"},
        {"beeHoneyObstacleFtue", 3, "red 5,3"},
        {"netObstacleFtue", 1.8, "red 4,2"},
        {"TimelockFtue", 3.8, "cageClock 4,3"},
        {"cowObstacleFtue", 2.2, "cow 3,2"},
        {"CoolerFtue", 3.2, "red 1,3"},
        {"SplasherObstacleFtue", 2.8, "red 3,1"},
        {"JamFtue", 2.68, "whipped_cream_1 1,2"},
        {"popsicleFtue", 2.8, "target_rectangle"},
        {"BiscuitFTUE", 2, "biscuit_1 2,1"},
        {"NachoPlateFtue", 2.8, "nacho_plate"},
        {"BloodOrangeFtue", 3},
        {"dragonfruitFtue", 4.7, "dragon_fruit_1 5,1"},
        {"MatchDoublerFtue", 2, "doubler 2,2"},
        {"BatterySpawnerFTUE", 3.2, "battery_blue 5,3"},
        {"PeanutButterFtue", 3.45, "peanut_butter 6,1"},
        {"SeedFruitFtue", 6.1, "coffee_4 4,3"},
        {"DonutFTUE", 3.2, "red_row_breaker 1,1"},
        {"CherryBombFTUE", 1.8, "M80_2 2,2"},
        {"TransMachineFtue", 4.4, "orange 4,0"},
        {"colorPieFtue", 6},
        {"colorChangerFtue", 2.2, "yellow 3,2"},
        {"SpinnerFtue", 4.6, "spinner_on", 5.15},
        {"LauncherFtue", 2.9, "red 5,2"},
        {"bossFtue", 2.7, "controllable_tile_user 4,3"},
        {"PrizeBoxFTUE", 6.4, "green_x_breaker 4,3"},
        {"SurpriseBoxFtue", 3.73, "blue_row_breaker 2,1"},
        {"PieceSwapperFTUE", 2, "red 2,2", 0.55},
        {"SpinachCannonFtue", 4.15, "red_bomb_breaker 2,1"},
        {"ChocolateFountainFtue", 6.5, "cloning_machine_effect 4,1"},
        {"CaptainTidalFTUE", 3.8, nullptr, 0.6},
    };
    EXPECT_EQ(std::size(SCENES), std::size(CARD_KINDS));
    for (const auto& [name, loop, endsWith, stillAt] : SCENES) {
        SCOPED_TRACE(name);
        const rt::Weak<CardPopup> card = show(name);
        game.wait(stillAt);
        const auto first = picture();
        game.wait(loop - 0.5);
        EXPECT_NE(picture(), first);
        EXPECT_TRUE(endsWith ? stands(endsWith) : picture().empty()) << testing::PrintToString(picture());
        game.wait(0.5);
        EXPECT_EQ(picture(), first);
        game.wait(loop / 2);
        game.press(rt::Key::Back);
        game.wait(0.3);
        ASSERT_FALSE(card);
    }
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST_F(Cards, the_cherry_bomb_has_a_second_page_on_which_it_goes_off) {
    Recorder ear(FTUE_POPUP_BUTTON_TRIGGERED);
    show("CherryBombFTUE");
    game.press("continue");
    EXPECT_EQ(game.textOf("CherryBombFTUE/text"), Singleton::textManager().getText("FTUE_441_2"));
    EXPECT_TRUE(game.waitUntil([this] { return stands("yellow_bomb_breaker 4,1"); }, 8));
    EXPECT_THAT(ear.heard, IsEmpty());
    game.tap("continue");
    game.wait(0.5);
    EXPECT_TRUE(ear.heard.size() == 1 && !game.shows("miniBoard"));
}

TEST_F(Cards, the_award_popup_tells_of_its_end_on_time_also_if_it_was_closed_before) {
    Recorder ear(TUTORIAL_AWARD_BOOSTER_CLOSED);
    for (const bool closedEarly : {false, true}) {
        ear.heard.clear();
        bus().sendText("tutorialAwardBooster", rt::parseJson(R"({"boosterType": "rainbow", "amount": 2})"));
        game.wait(2);
        EXPECT_EQ(game.textOf("SolomirAwardPopup/amountText"), "x2");
        if (closedEarly) bus().send(FORCE_CLOSE_POPUPS);
        game.wait(3.5);
        EXPECT_THAT(ear.heard, IsEmpty());
        game.wait(0.5);
        EXPECT_TRUE(ear.heard.size() == 1 && !game.shows("SolomirAwardPopup"));
    }
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "rainbow"), 0);
}

TEST(Fanfare, brings_the_booster_to_its_slot_and_then_tells_its_owner_once) {
    Player game;
    game.toLevel(20);
    game.waitForTheBoard();
    int told = 0;
    game.stage().add<AwardBoosterFanfare>(
        "row_breaker", [&] { ++told; }, 3);
    game.wait(3);
    EXPECT_TRUE(game.showsText("x3") && game.showsText("Tugboat"));
    game.resize(1400, 800);
    game.wait(0.5);
    const rt::Rect held = game.find("AwardBoosterFanfare/booster")->globalBounds();
    EXPECT_NEAR((held.center() - rt::Rect::of(game.stage().size()).center()).length(), 0, 16);
    game.resize(640, 1136);
    game.wait(1.4);
    EXPECT_EQ(told, 0);
    game.wait(0.4);
    EXPECT_EQ(told, 1);
    const rt::Point end =
        game.stage().find<rt::Container>(AwardBoosterFanfare::NAME)->find("booster")->position();
    const float slot = game.find("boostSlot1")->globalBounds().center().x;
    EXPECT_NEAR((end - rt::Point{slot, 0.94f * 1136}).length(), 0, 1);
    game.wait(0.5);
    EXPECT_TRUE(told == 1 && !game.shows(AwardBoosterFanfare::NAME));
}

TEST_F(Cards, an_award_is_claimed_unless_it_was_closed_and_has_no_fanfare_if_nothing_is_missing) {
    const struct {
        int amount;
        bool closed;
    } CASES[]{{2, false}, {0, false}, {2, true}};
    for (const auto& [amount, closed] : CASES) {
        Recorder ear(START_GAME_SLIDER_END_CALLBACK);
        Singleton::user().setFtueAwardClaimed(0);
        const auto award = rt::make<AwardBoostersFtue>(rt::Value::object({{"amount", amount}}));
        award->pushToQueue();
        game.wait(1);
        EXPECT_EQ(game.shows(AwardBoosterFanfare::NAME), amount > 0);
        if (closed) award->closePopUp();
        game.wait(5);
        EXPECT_EQ(ear.heard.size(), closed ? 0u : 1u);
        EXPECT_EQ(Singleton::user().ftueAwardClaimed(), closed ? 0 : 3);
    }
}

TEST(CardBeforeALevel, lets_the_board_in_once_however_it_goes) {
    const std::function<void(Player&)> WAYS[]{
        [](Player& game) { game.press("lineMatchFtue/continue"); },
        [](Player& game) { game.press(rt::Key::Back); }, [](Player&) { bus().send(FORCE_CLOSE_POPUPS); },
        nullptr,  // the card waits behind another popup, and is dropped
    };
    for (const auto& leave : WAYS) {
        Player game({.tutorials = true});
        game.toLevel(2);
        Recorder ear(START_GAME_SLIDER_END, START_GAME_SLIDER_END_CALLBACK);
        if (!leave)
            ear.probe->on(bus(), START_GAME_MUSIC, [] { rt::make<GenericPopup>("", "")->pushToQueue(); });
        game.wait(8);
        EXPECT_EQ(game.shows("lineMatchFtue"), bool(leave));
        EXPECT_FALSE(game.board().interactable() || game.shows("button_close"));
        leave ? leave(game) : bus().send(FORCE_CLOSE_POPUPS);
        game.waitForTheBoard();
        EXPECT_THAT(ear.heard, ElementsAre("startGameSliderEnd", "startGameSliderEndCallback"));
    }
}

}  // namespace
}  // namespace test
