#include "app/developer/DisplayListUtils.h"
#include "runtime/display/Quad.h"
#include "runtime/touch/Input.h"
#include "support/Game.h"
#include "ui/developer/InfoPopup.h"
#include "ui/developer/Shortcuts.h"

namespace {

using namespace game;

struct DebugKit : testing::Test {
    DebugKit() { game.toHub(); }
    void control(char letter) { game.runtime().input().keyDown({.key = rt::Key(letter), .control = true}); }

    test::Game game{{.launch = {.language = "en-US", .developer = true}}};
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

TEST_F(DebugKit, the_console_acts_and_remembers_five_lines) {
    game.press(rt::Key::F1);
    game.press(rt::Key::Up);
    for (const char* line : {"a", "b", "c", "d", "e", "complete -message done"}) {
        game.runtime().input().type(line);
        game.press(rt::Key::Enter);
    }
    EXPECT_EQ(game.textOf("console/output"), "done");
    game.press(rt::Key::Up);
    std::string recalled;
    for (const rt::Key key : {rt::Key::Up, rt::Key::Up, rt::Key::Up, rt::Key::Up, rt::Key::Down}) {
        game.press(key);
        recalled += game.textOf("console/input");
    }
    EXPECT_EQ(recalled, "edcbc");
    for (int i = 0; i < 2; ++i) game.press(rt::Key::Up);
    EXPECT_EQ(game.textOf("console/input"), "complete -message done");
}

TEST_F(DebugKit, the_panel_opens_by_key_or_by_a_still_finger_on_the_edge) {
    Shortcuts::add(probe->scope(), {.label = "Grid"});
    control(' ');
    game.tap("ShortcutPanel/Grid");
    EXPECT_TRUE(game.showsText("On"));
    EXPECT_EQ(Shortcuts::getValue("Grid"), true);
    control(' ');

    rt::Input& finger = game.runtime().input();
    for (const auto& [x, moves, opens] :
         {std::tuple{150.f, false, false}, {5.f, true, false}, {5.f, false, true}}) {
        EXPECT_FALSE(game.shows("ShortcutPanel"));
        finger.press({x, 500});
        game.wait(0.5);
        if (moves) finger.move({x, 505});
        game.wait(0.6);
        finger.release({x, 500});
        EXPECT_EQ(game.shows("ShortcutPanel"), opens);
    }
    game.tap("BackButton");
    EXPECT_FALSE(game.shows("ShortcutPanel"));
}

TEST_F(DebugKit, an_error_shows_until_it_is_cleared) {
    game.expectUncaughtErrors();
    for (const std::string error : {"sour", "bitter"}) {
        probe->after(0, [error] { throw std::runtime_error(error); });
        game.wait(0.1);
        EXPECT_EQ(game.textOf("UncaughtErrorOverlay"), "uncaughtError: " + error + "\n");
        game.tap("Clear");
        EXPECT_FALSE(game.shows("UncaughtErrorOverlay"));
    }
}

TEST_F(DebugKit, the_pinpoint_describes_what_lies_under_one_touch) {
    auto& quad = game.stage().add<rt::Quad>(10.f, 10.f);
    quad.setPosition(300, 500.125f);
    quad.setScale(2, 3);
    control('p');
    control('p');
    for (int i = 0; i < 2; ++i) game.tap({305, 505});
    const std::string line = "(300 500.13) (300 500.13)  20x 30 scale(2.00, 3.00) Quad (<anon>)";
    EXPECT_THAT(game.complaints(), testing::Contains(testing::EndsWith(line)).Times(1));

    quad.setScale(1);
    quad.setRotation(0.5236f);
    EXPECT_THAT(DisplayListUtils::describe(quad), testing::EndsWith("13 rot(30) Quad (<anon>)"));
}

TEST_F(DebugKit, the_back_key_closes_a_developers_popup) {
    InfoPopup::show("Some levels are not supported");
    game.press(rt::Key::Back);
    EXPECT_FALSE(game.shows("InfoPopup"));
}

TEST(PlayersGame, has_no_debug_kit) {
    test::Game game;
    game.toHub();
    EXPECT_FALSE(Shortcuts::instance());
}

}  // namespace
