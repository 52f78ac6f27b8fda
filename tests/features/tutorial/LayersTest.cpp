// Covers OverlayHoles, HoleShapes and NarrationElements.
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/tutorial/FTUEHand.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/StageTargets.h"
#include "features/tutorial/layers/UINarrationManager.h"
#include "features/tutorial/layers/UIOverlay.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "runtime/display/Quad.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "support/Player.h"
#include "support/Tutorials.h"
#include "ui/boardview/AbstractGameView.h"
#include "ui/popups/GenericPopup.h"

namespace test {
namespace {

using namespace game;
using namespace NotificationType;
using rt::Point, rt::Rect;

// Level 6, with a mallet in its bar, and a tutorial that waits for its trigger.
class Layers : public testing::Test {
protected:
    Layers() {
        game.toLevel(6);
        game.waitForTheBoard();
        game.wait(1);
        beginTutorial();
    }

    rt::Quad& addThing(std::string_view name, const Rect& place) {
        auto& thing = game.stage().add<rt::Quad>(place.width, place.height);
        thing.setName(name);
        thing.setPosition(place.origin());
        return thing;
    }
    void show(std::string_view options) {
        game.command("hideOverlay");
        game.command(std::string("showOverlay ").append(options));
    }
    std::vector<Rect> holes() const {
        std::vector<Rect> places;
        for (const hole::Hole& hole : overlay.dimLayer()->holes()) places.push_back(hole::boundsOf(hole));
        return places;
    }
    static Rect placeOf(Cell cell) {
        return StageTargets::cellToStage(*StageTargets::boardView(), cell).apply(Rect{0, 0, 68, 68});
    }
    bool isShut(Point point) { return game.stage().hitTest(point) == overlay.dimLayer(); }
    std::string buttons() {
        return std::string(game.shows("tutorial_button") ? "continue " : "") +
               (game.shows("tutorial_skip") ? "skip" : "");
    }

    Player game;
    UIOverlayManager& overlay = UIOverlayManager::instance();
};

TEST_F(Layers, only_the_uncovered_cells_are_bright_and_take_a_swap) {
    const auto brightnessAt = [this](Cell cell) {
        const Point at = placeOf(cell).origin() + Point{6, 60};
        return int(game.picture().at(int(at.x), int(at.y)).g);
    };
    const auto open = brightnessAt({3, 5}), covered = brightnessAt({1, 5});
    show(R"(-type board -objects ["3_5","4_5","5_5","0_7"] -not_clickable ["5_5"] -ftuehand ["3_5","4_5"])");
    EXPECT_THAT(holes(), testing::ElementsAre(placeOf({3, 5}), placeOf({4, 5}), placeOf({5, 5}), testing::_));
    EXPECT_EQ(brightnessAt({3, 5}), open);
    EXPECT_NEAR(brightnessAt({1, 5}), 0.3 * covered, 3);
    EXPECT_FALSE(isShut(placeOf({3, 5}).origin()));
    EXPECT_TRUE(isShut(placeOf({5, 5}).center()) && isShut(placeOf({3, 4}).center()));
    EXPECT_TRUE(overlay.canSwipeObjects({3, 5}, {4, 5}));
    EXPECT_FALSE(overlay.canSwipeObjects({3, 5}, {3, 4}) || overlay.canSwipeObjects({5, 5}, {4, 5}));

    const rt::DisplayObject& hand = *game.find("tutorial_hand");
    EXPECT_EQ(hand.position(), placeOf({3, 5}).center());
    game.wait(1.2);
    EXPECT_EQ(hand.position(), placeOf({4, 5}).center());

    game.command(R"(showOverlay -type combined -objects ["3_4","boostSlot0"])");
    EXPECT_TRUE(overlay.canSwipeObjects({3, 5}, {3, 4})) << "holes add up";
    EXPECT_TRUE(game.waitFor("boostSlot0", 0));
    for (const char* free : {"-type boosters", "-type board -without_overlay 1"}) {
        show(free);
        EXPECT_TRUE(overlay.canSwipeObjects({1, 1}, {1, 2})) << free;
    }
    EXPECT_FALSE(overlay.dimLayer());
}

TEST_F(Layers, holes_lie_where_their_kind_puts_them) {
    addThing("centred", {300, 400, 100, 50}).alignPivot();
    addThing("_bellImage", {10, 20, 30, 40});
    addThing("bossMeter", {100, 200, 300, 40});
    addThing("customer_9", {300, 400, 100, 200});
    const std::pair<std::vector<const char*>, std::vector<Rect>> CASES[]{
        {{R"(showOverlay -type map -objects ["centred"] -half 1)"}, {{245, 370, 110, 60}}},
        {{R"(showOverlay -type invisible -force_type map -objects ["_bellImage"] -xShift 7)"},
         {{12, 15, 40, 50}}},
        {{"showOverlay -type roundBell"}, {{5, 15, 40, 50}}},
        {{"showOverlay -type bossMeter"}, {{85, 190, 330, 60}}},
        {{"showOverlay -type customer -objects [9]"}, {{210, 200, 100, 280}}},
        {{"showOverlay -type customer -objects [9,1]"}, {}},
        {{"showOverlay -type aboveCounter"}, {{0, 0, 640, 408}}},
        {{"addHole -type settings", "showOverlay -type fullScreen"}, {{540, 1036, 100, 100}}},
        {{"addHole -type rectangle -position fixed -x 50.9 -y 60 -width 20 -height 30 -margin 4",
          "showOverlay -type fullScreen"},
         {{46, 56, 28, 38}}},
        {{"showOverlay -type fullScreen", "addHole -type settings"}, {}},
    };
    for (const auto& [commands, expected] : CASES) {
        game.command("hideOverlay");
        for (const char* command : commands) game.command(command);
        EXPECT_EQ(holes(), expected) << commands.front();
    }
}

TEST_F(Layers, a_picture_cuts_out_its_shape_and_lets_touches_through_its_corners_too) {
    const auto& backdrop = addThing("white", {0, 0, 640, 1136});
    auto& button = game.stage().add<rt::Container>();
    const auto& face = button.add<rt::Image>(Singleton::assetManager().getTexture("piece_orange"));
    button.setPosition(100, 200);
    const Rect place = face.globalBounds();
    const Point corner = place.origin() + Point{1, 1};
    for (const auto& [type, name] : {std::pair("levelStartPopup", "play_level_button"),
                                     std::pair("levelCompletePopup", "level_complete_button_left"),
                                     std::pair("score_element", "score_element_background")}) {
        button.setName(name);
        show(std::string("-type ").append(type));
        EXPECT_EQ(holes(), std::vector{place}) << type;
        EXPECT_TRUE(!isShut(corner) && isShut(corner - Point{3, 3})) << type;
    }
    button.setVisible(false);
    const auto brightnessAt = [&](Point at) { return int(game.picture().at(int(at.x), int(at.y)).g); };
    EXPECT_EQ(brightnessAt(place.center()), 255);
    EXPECT_EQ(brightnessAt(corner), brightnessAt(backdrop.bounds().center()));
    EXPECT_LT(brightnessAt(corner), 100);
}

TEST_F(Layers, the_buttons_are_those_of_the_type) {
    addThing("there", {100, 100, 50, 50});
    const std::pair<const char*, const char*> CASES[]{
        {"-type board", "continue skip"},
        {"-type combined", "skip"},
        {"-type board -force_no_skip_button 1", "continue "},
        {"-type board -without_overlay 1", ""},
        {R"(-type map -no_skip_button 1 -objects ["there"])", ""},
        {"-type invisible", ""},
    };
    for (const auto& [options, expected] : CASES) {
        show(options);
        EXPECT_EQ(buttons(), expected) << options;
    }
    show(R"(-type map -no_skip_button 1 -objects ["there"])");
    game.wait(UIOverlayManager::PATIENCE_SECONDS + 1);
    game.tap("tutorial_skip");
    EXPECT_FALSE(Singleton::tutorialManager().started() || game.shows("tutorial_overlay"));
}

TEST_F(Layers, a_lesson_without_its_target_leaves_the_screen_bright_and_soon_ends) {
    addThing("hidden", {100, 100, 50, 50}).setVisible(false);
    addThing("away", {-900, 100, 50, 50});
    const auto brightness = [this] { return int(game.picture().at(320, 900).g); };
    game.command("hideOverlay");
    const int clear = brightness();
    for (const char* options : {R"(-type combined -force_type map -objects ["nowhere"])",
                                R"(-type popupRevamp -objects ["hidden"])",
                                R"(-type map -no_skip_button 1 -objects ["away"])", "-type invisible"}) {
        beginTutorial();
        show(options);
        game.wait(UIOverlayManager::HOPE_SECONDS - 1);
        EXPECT_TRUE(overlay.dimLayer() && buttons().empty()) << options;
        EXPECT_NEAR(brightness(), clear, 3) << options;
        game.wait(1.5);
        EXPECT_FALSE(Singleton::tutorialManager().started() || overlay.dimLayer()) << options;
    }
    EXPECT_TRUE(game.complainedOf("nowhere"));

    Singleton::tutorialManager().checkAvailableTutorial("");
    EXPECT_FALSE(Singleton::tutorialManager().started()) << "not again before the next start";
}

TEST_F(Layers, a_target_may_come_late_or_lie_under_a_popup) {
    rt::Quad& thing = addThing("late", {100, 100, 50, 50});
    thing.setVisible(false);
    show(R"(-type combined -force_type map -objects ["late"])");
    const auto popup = game.open<GenericPopup>("In", "the way");
    game.wait(2 * UIOverlayManager::HOPE_SECONDS);
    popup->closePopUp();
    game.wait(1);
    EXPECT_TRUE(holes().empty() && Singleton::tutorialManager().started());
    thing.setVisible(true);
    game.wait(0.5);
    EXPECT_EQ(holes(), (std::vector<Rect>{{95, 95, 60, 60}}));
    EXPECT_EQ(buttons(), "skip");
    thing.dispose();
    game.wait(UIOverlayManager::HOPE_SECONDS + 1);
    EXPECT_FALSE(Singleton::tutorialManager().started() || overlay.dimLayer());
}

TEST_F(Layers, a_hole_follows_what_was_still_sliding_when_it_was_cut) {
    rt::Quad& thing = addThing("row", {100, -40, 200, 100});
    show(R"(-type combined -force_type map -objects ["row"])");
    thing.setY(300);
    game.wait(1);
    const hole::Holes& holes = UIOverlayManager::instance().dimLayer()->holes();
    ASSERT_EQ(holes.size(), 1u);
    EXPECT_TRUE(hole::letsThrough(holes[0], {200, 350}));
}

TEST_F(Layers, the_hint_rests_under_the_dark_and_comes_back) {
    const rt::Container& frame = *StageTargets::boardView()->find<rt::Container>("hint");
    const auto hints = [&] { return game.waitUntil([&] { return frame.numChildren() > 0; }, 5); };
    show("-type board");
    game.wait(2);
    EXPECT_FALSE(hints());
    game.command("hideOverlay");
    EXPECT_TRUE(hints());

    show("-type board");
    game.wait(2);
    bus().send(TUTORIAL_SKIP);
    EXPECT_TRUE(hints());
}

TEST_F(Layers, the_settings_open_only_if_a_step_of_this_attempt_allows_it) {
    const auto opens = [this] {
        game.press(rt::Key::Back);
        game.wait(1);
        return game.shows("SettingsPopUp");
    };
    game.command("tutorialAllowSettings");
    bus().sendText("startPregamePopup", {});
    EXPECT_FALSE(opens());
    game.command("tutorialAllowSettings");
    EXPECT_TRUE(opens());
}

TEST_F(Layers, a_tap_anywhere_counts_once_and_a_balloon_lets_it_through) {
    Recorder ear(TAP);
    game.command("addBalloon -id 2 -text tutorial_play -position topCenter");
    game.command("addButton -id 3 -text continue -position topCenter -offsetY 400");
    show("-type invisible -tap_anywhere false");
    EXPECT_FALSE(game.shows("tutorial_balloon"));
    game.command("showNarration -position topCenter -offsetY 150");
    game.wait(0.5);
    EXPECT_NEAR((game.find("tutorial_balloon")->globalBounds().center() - Point{320, 256}).length(), 0, 1);
    for (int taps = 0; taps < 2; ++taps) game.tap(Point{400, 250});
    EXPECT_EQ(ear.heard.size(), 1u);
    game.tap("tutorial_button");
    EXPECT_EQ(ear.heard.size(), 2u);

    game.command(R"(removeArrow -id "2")");
    EXPECT_TRUE(!game.shows("tutorial_balloon") && game.shows("tutorial_button"));
    game.command("hideNarration");
    EXPECT_FALSE(game.shows("tutorial_container"));
}

TEST_F(Layers, things_are_placed_by_anchor_cell_or_name_and_arrows_between_two) {
    addThing("upper", {90, 90, 20, 20});
    addThing("lower", {80, 280, 40, 40});
    const std::pair<const char*, Point> CASES[]{
        {R"({"position": "middleRight", "offsetX": -5, "PoffsetY": 3, "LoffsetY": 50})", {535, 551}},
        {R"({"position": ["topLeft", "bottomCenter"]})", {270, 1096}},
        {R"({"position": "lower"})", {80, 280}},
        {R"({"position": "3_4"})", placeOf({3, 4}).origin()},
        {R"({"position": "8_8", "offsetY": 9})", {0, 9}},
    };
    for (const auto& [data, expected] : CASES) {
        const auto thing = rt::make<rt::Quad>(100, 40);
        UINarrationManager::position(*thing, rt::parseJson(data));
        EXPECT_EQ(thing->position(), expected) << data;
    }
    game.command("addArrow -from upper -to lower");
    bus().send(SCREEN_INVALIDATED);
    EXPECT_EQ(game.find("tutorial_arrow")->position(), (Point{100, 200}));
    EXPECT_FLOAT_EQ(game.find("tutorial_arrow")->rotation(), rt::PI / 2);

    game.command("animateArrow -position upper");
    game.command("animateArrow -position lower -scale -2 -offsetX 5");
    EXPECT_EQ(game.find("tutorial_tapping_hand")->position(), (Point{105, 320}));
    EXPECT_EQ(game.find("tutorial_tapping_hand")->scaleY(), 2);
    endTutorial();
    EXPECT_FALSE(game.shows("tutorial_tapping_hand") || game.shows("tutorial_arrow"));
}

TEST_F(Layers, what_is_lifted_looks_the_same_above_the_dark_and_goes_back) {
    Recorder ear(WIGGLE);
    rt::DisplayObject& slot = *game.find("boostSlot0");
    const rt::Container* home = slot.parent();
    const int index = home->indexOf(slot);
    const Rect place = slot.globalBounds();
    const rt::Container& piece = StageTargets::boardView()->spriteAt({3, 5})->spriteContainer();

    show(R"(-type combined -highlight_items 1 -use_glow 1 -use_negative 1 -objects ["3_5","boostSlot0"])");
    bus().send(SCREEN_INVALIDATED);
    game.wait(1);
    EXPECT_TRUE(game.waitFor("boostSlot0_", 0) && slot.parent() != home);
    EXPECT_NEAR((slot.globalBounds().center() - place.center()).length(), 0, 0.01);
    EXPECT_EQ(piece.alpha(), 0);
    EXPECT_EQ(game.stage().hitTest(placeOf({3, 5}).center()), StageTargets::boardView());
    EXPECT_NEAR((game.find("tutorial_glow")->localToGlobal() - placeOf({3, 5}).center()).length(), 0, 1);
    EXPECT_EQ(ear.heard.size(), 1u);

    game.tap("tutorial_skip");
    EXPECT_EQ(std::tuple(slot.name(), slot.parent(), home->indexOf(slot)),
              std::tuple("boostSlot0", home, index));
    EXPECT_EQ(piece.alpha(), 1);
    EXPECT_FALSE(game.shows("tutorial_glow") || game.shows("tutorial_overlay"));
}

TEST_F(Layers, a_lifted_button_may_close_its_own_popup) {
    game.open<GenericPopup>("Title", "Body");
    show(R"(-type popupRevamp -highlight_items 1 -objects ["_okButton"])");
    game.tap("_okButton_");
    game.wait(1);
    game.command("hideOverlay");
    EXPECT_FALSE(game.shows("okButton") || game.shows("_okButton_"));
}

TEST_F(Layers, holes_follow_the_window_and_a_popup_in_between_stays_on_top) {
    show(R"(-type board -objects ["3_5"])");
    game.open<GenericPopup>("Title", "Body");
    game.resize(1300, 800);
    game.wait(0.5);
    EXPECT_NEAR((holes().at(0).center() - placeOf({3, 5}).center()).length(), 0, 2);
    game.press("okButton");
    game.wait(1);
    EXPECT_TRUE(isShut({game.stage().stageWidth() - 5, 300}));
    EXPECT_TRUE(game.waitFor("tutorial_button", 0));
}

TEST_F(Layers, each_avatar_step_comes_once) {
    addThing("avatar_1", {100, 600, 80, 80});
    bus().send(AVATAR_FTUE_AVATAR_CREATED);
    EXPECT_EQ(holes(), (std::vector<Rect>{{95, 595, 90, 90}}));
    EXPECT_TRUE(game.shows("tutorial_balloon") && game.shows("tutorial_tapping_hand"));
    game.command("hideOverlay");
    bus().send(AVATAR_FTUE_AVATAR_CREATED);
    EXPECT_FALSE(overlay.dimLayer());
}

TEST_F(Layers, things_pulse_until_they_are_told_to_stop) {
    game.wait(3);  // when customers arrive, the pieces that they order pulse; that must be over
    const rt::Quad& thing = addThing("thing", {0, 0, 100, 50});
    const GameSprite& piece = *StageTargets::boardView()->spriteAt({3, 5});
    const auto tell = [this](const char* cells, const char* names) {
        bus().sendText(cells, rt::parseJson(R"({"location": ["3_5", "9_9"]})"));
        bus().sendText(names, rt::parseJson(R"(["nothing", "thing"])"));
        game.wait(0.45);
    };
    tell("pulsePiece", "pulseDisplayObjects");
    EXPECT_TRUE(thing.scale() > 1.3f && piece.scale() > 1.08f);
    tell("stopPulsePiece", "stopPulseDisplayObjects");
    EXPECT_TRUE(thing.scale() == 1 && thing.pivot() == Point() && piece.scale() == 1);
}

TEST_F(Layers, the_hand_of_the_popups_taps_round_its_origin_and_takes_no_touch) {
    auto& hand = game.stage().add<FTUEHand>();
    hand.setPosition(300, 300);
    hand.play();
    game.wait(0.1);
    for (const char* frame : {"<ftue_hand>", "<ftue_hand_1>", "<ftue_hand_2>", "<ftue_hand>"}) {
        EXPECT_THAT(game.tree(), testing::HasSubstr(std::string(frame).append(" at 220,220 160x160")));
        game.wait(0.2);
    }
    EXPECT_FALSE(game.reachablePointOf(hand));
    hand.dispose();
}

TEST(DimLayer, takes_touches_only_in_its_area_and_outside_its_holes) {
    Ground ground;
    const hole::Holes holes{hole::Rectangle({100, 400, 68, 68}),
                            hole::Rectangle({300, 400, 68, 68}, true, false), hole::Circle{10, 310, 20}};
    auto& layer = ground.stage().add<UIOverlay>(Rect{0, 300, 640, 500}, 0, 0.7f, holes);
    const std::pair<Point, bool> CASES[]{{{100, 400}, false}, {{168, 400}, true}, {{310, 410}, false},
                                         {{50, 310}, false},  {{51, 310}, true},  {{50, 100}, false}};
    for (const auto& [point, swallowed] : CASES)
        EXPECT_EQ(layer.hitTest(point) == &layer, swallowed) << point.x << ", " << point.y;
}

}  // namespace
}  // namespace test
