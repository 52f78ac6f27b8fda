#include "runtime/controls/Button.h"
#include "runtime/controls/RangeControl.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "runtime/display/Quad.h"
#include "runtime/navigation/Header.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/navigation/ScreenNavigator.h"
#include "runtime/navigation/TabBar.h"
#include "runtime/touch/Input.h"
#include "support/Ground.h"

namespace {

using namespace rt;

class Controls : public testing::Test {
protected:
    template <class T, class... Args> T& show(std::string_view name, Args&&... args) {
        auto& control = ground.stage().add<T>(std::forward<Args>(args)...);
        control.setName(name);
        probe->on(control, CHANGE, [this] { ++changes; });
        ground.wait(0.1);
        return control;
    }

    ScrollContainer& showList() {
        auto& list = show<ScrollContainer>("list", Arrangement{.kind = Arrangement::Vertical});
        for (int row = 0; row < 30; ++row) {
            auto& button = list.content().add<Button>(std::to_string(row));
            button.setWidth(300);
            probe->on(button, TAPPED, [this, row] { tapped = row; });
        }
        list.setSize(300, 320);  // five rows
        ground.wait(0.1);
        return list;
    }

    test::Ground ground;
    Ref<test::Probe> probe = make<test::Probe>();
    int changes = 0, tapped = -1;
};

TEST_F(Controls, a_group_places_its_children_whatever_their_pivots) {
    struct Case {
        Arrangement rules;
        Point first, last;
    };
    using enum Arrangement::Kind;
    const Case CASES[] = {
        {{.kind = Horizontal, .gap = 10}, {0, 0}, {100, 0}},
        {{.kind = Horizontal, .hAlign = HAlign::Right, .vAlign = VAlign::Center}, {0, 40}, {80, 45}},
        {{.kind = Vertical, .gap = 5, .padding = {2, 3, 0, 0}}, {2, 3}, {2, 53}},
        {{.kind = Flow, .gap = 10, .hAlign = HAlign::Center}, {5, 0}, {40, 30}},
        {{.kind = Grid, .columns = 2}, {0, 0}, {10, 20}},
    };
    for (const Case& expected : CASES) {
        const auto group = make<Group>(expected.rules);
        group->setSize(100, 100);
        auto& first = group->add<Quad>(40, 20);
        group->add<Quad>(500, 500).setVisible(false);
        group->add<Quad>(40, 20);
        auto& last = group->add<Quad>(20, 10);
        last.alignPivot();
        ground.wait(0.1);
        EXPECT_EQ(first.bounds().origin(), expected.first) << expected.rules.kind;
        EXPECT_EQ(last.bounds().origin(), expected.last) << expected.rules.kind;
    }
}

TEST_F(Controls, a_longer_label_moves_its_neighbour_before_the_next_picture) {
    auto& row = show<Group>("row", Arrangement{.kind = Arrangement::Horizontal});
    auto& label = row.add<Label>("Hi");
    auto& neighbour = row.add<Quad>();
    ground.runtime().step();
    const float before = neighbour.x();

    label.setText("Hello there");
    ground.runtime().step();
    EXPECT_GT(neighbour.x(), before);
    EXPECT_EQ(neighbour.x(), label.width());
}

TEST_F(Controls, a_check_toggles_unless_it_is_disabled) {
    auto& check = show<Check>("check", "Music");
    ground.tap("check");
    EXPECT_TRUE(check.selected());
    check.setEnabled(false);
    ground.tap("check");
    EXPECT_TRUE(check.selected());
    EXPECT_EQ(changes, 1);
}

TEST_F(Controls, a_slider_and_a_stepper_keep_to_their_steps_and_ends) {
    auto& slider = show<Slider>("slider", Range{0, 10, 2});
    ground.swipe({40, 30}, {165, 30});
    EXPECT_EQ(slider.value(), 6);
    ground.swipe({160, 30}, {600, 30});
    EXPECT_EQ(slider.value(), 10);

    auto& stepper = show<NumericStepper>("stepper", Range{0, 0.3, 0.1});
    for (int press = 0; press < 5; ++press) ground.tap("increment");
    EXPECT_EQ(stepper.value(), 0.3);
    ground.tap("decrement");
    EXPECT_TRUE(ground.showsText("0.2"));
}

TEST_F(Controls, a_text_input_takes_what_it_allows_and_edits_by_letters) {
    auto& field = show<TextInput>("field");
    field.setAllowedCharacters("0-9а-я");
    field.setMaxChars(4);
    ground.runtime().input().type("1");
    EXPECT_EQ(field.text(), "");

    ground.tap("field");
    ground.runtime().input().type("1xда234");
    EXPECT_EQ(field.text(), "1да2");
    for (const Key key : {Key::Left, Key::Backspace, Key::Home, Key::Delete}) ground.press(key);
    EXPECT_EQ(field.text(), "д2");

    ground.tap(Point{500, 900});
    EXPECT_FALSE(field.hasFocus());
}

TEST_F(Controls, a_tab_bar_tells_of_another_tab_only) {
    auto& tabs = show<TabBar>("tabs", std::vector<std::string>{"Settings", "Exit"});
    ground.tap("Settings");
    ground.tap("Exit");
    EXPECT_EQ(tabs.selectedIndex(), 1);
    EXPECT_EQ(changes, 1);
}

TEST_F(Controls, a_tap_presses_a_row_but_a_throw_glides_on_and_presses_nothing) {
    ScrollContainer& list = showList();
    ground.tap(Point{100, 100});
    EXPECT_EQ(tapped, 1);

    probe->on(list, TRIGGERED, [] { FAIL() << "a row was pressed"; });
    ground.swipe({100, 250}, {100, 220}, 0.1);
    const float released = list.scrollPosition().y;
    ground.wait(3);
    EXPECT_GT(list.scrollPosition().y, released + 50);
    EXPECT_EQ(tapped, 1);
}

TEST_F(Controls, a_tap_that_stops_a_list_presses_nothing) {
    ScrollContainer& list = showList();
    int presses = 0;
    probe->on(list, TRIGGERED, [&] { ++presses; });
    const auto stopIt = [&] {
        const float before = list.scrollPosition().y;
        ground.wait(0.3);
        const float stoppedAt = list.scrollPosition().y;
        EXPECT_GT(stoppedAt, before);
        ground.tap(Point{100, 100});
        ground.wait(1);
        EXPECT_EQ(list.scrollPosition().y, stoppedAt);
        EXPECT_EQ(presses, 0);
        EXPECT_EQ(tapped, -1);
    };
    ground.swipe({100, 300}, {100, 100}, 0.1);
    stopIt();
    list.scrollTo({0, 1200}, 1);
    stopIt();

    ground.tap(Point{100, 100});
    EXPECT_EQ(presses, 1);
}

TEST_F(Controls, a_list_springs_back_from_both_ends) {
    ScrollContainer& list = showList();
    ground.swipe({100, 50}, {100, 300}, 0.3);
    EXPECT_LT(list.scrollPosition().y, 0);
    ground.wait(2);
    EXPECT_EQ(list.scrollPosition().y, 0);

    list.scrollTo({0, 26 * 64});
    ground.swipe({100, 300}, {100, 20}, 0.05);
    ground.wait(3);
    EXPECT_EQ(list.scrollPosition(), list.maxScrollPosition());

    list.content().removeChildren();
    ground.wait(0.1);
    EXPECT_EQ(list.scrollPosition().y, 0);
}

TEST_F(Controls, a_row_that_scrolls_its_list_when_it_is_tapped_gets_it_all_the_way) {
    ScrollContainer& list = showList();
    probe->on(list, TRIGGERED, [&] { list.scrollTo({0, 600}, 1); });
    ground.tap(Point{100, 100});
    ground.wait(1.5);
    EXPECT_EQ(list.scrollPosition().y, 600);
}

TEST_F(Controls, every_notch_of_the_wheel_counts_and_none_leads_past_the_end) {
    ScrollContainer& list = showList();
    const auto turn = [&](int notches, double pause) {
        for (int notch = 0; notch < std::abs(notches); ++notch) {
            ground.runtime().input().wheel({100, 100}, notches > 0 ? 1 : -1);
            ground.wait(pause);
        }
        ground.wait(1);
        return list.scrollPosition().y;
    };
    const float step = turn(-1, 0);
    EXPECT_GT(step, 0);
    EXPECT_FLOAT_EQ(turn(-4, 0.02), 5 * step);
    EXPECT_EQ(turn(9, 0.02), 0);
}

TEST_F(Controls, a_list_that_may_not_be_scrolled_by_hand_ignores_the_wheel_too) {
    ScrollContainer& list = showList();
    list.setOptions({.byHand = false});
    ground.runtime().input().wheel({100, 100}, -1);
    ground.wait(1);
    EXPECT_EQ(list.scrollPosition().y, 0);
}

TEST_F(Controls, a_switch_at_the_end_of_a_header_slides_its_knob_over) {
    auto& header = show<Header>("header", "Sound");
    header.setWidth(600);
    auto& toggle = header.rightItems().add<ToggleSwitch>();
    toggle.setName("toggle");
    ground.wait(0.1);
    ground.tap("toggle");
    ground.wait(1);
    EXPECT_TRUE(toggle.selected());
    EXPECT_NEAR(toggle.globalBounds().right(), 600, 30);
    const DisplayObject& knob = toggle.childAt(2);
    EXPECT_FLOAT_EQ(knob.globalBounds().right(), toggle.globalBounds().right());
}

TEST_F(Controls, an_overlay_covers_the_stage_for_as_long_as_its_popup_is_there) {
    auto& check = show<Check>("check");
    const auto popup = make<Container>();
    PopupLayer::current().addPopUp(popup, PopupLayer::defaultOverlay());
    ground.runtime().resizeWindow({900, 700});
    EXPECT_EQ(PopupLayer::current().overlayOf(*popup)->bounds(), (Rect{0, 0, 900, 700}));
    ground.tap(Point{10, 10});
    EXPECT_FALSE(check.selected());

    popup->removeFromParent();
    ground.tap(Point{10, 10});
    EXPECT_TRUE(check.selected());
}

TEST_F(Controls, a_navigator_builds_each_screen_anew_and_lays_it_out_after_a_resize) {
    struct Page : Screen {
        void initialize() override { corner = &add<Quad>(); }
        void layout(Size box) override { corner->setPosition(box.width, box.height); }
        Quad* corner = nullptr;
    };
    auto& navigator = show<ScreenNavigator>("navigator");
    navigator.addScreen("title", [] { return make<Page>(); }, {{COMPLETE.name, "home"}});
    navigator.addScreen("home", [] { return make<Page>(); });
    probe->on(navigator, TRANSITION_COMPLETE, [this] { ++changes; });

    navigator.showScreen("title");
    const Weak<DisplayObject> title = navigator.activeScreen();
    title.lock()->send(COMPLETE);
    EXPECT_FALSE(title);
    EXPECT_EQ(navigator.activeScreenID(), "home");
    EXPECT_EQ(changes, 2);

    ground.runtime().resizeWindow({900, 700});
    ground.runtime().step();
    EXPECT_EQ(dynamic_cast<Page&>(*navigator.activeScreen()).corner->position(), (Point{900, 700}));
}

TEST_F(Controls, the_pointer_is_a_hand_only_over_a_button_that_can_be_pressed) {
    auto& button = show<Button>("button", "Go");
    Input& input = ground.runtime().input();
    input.move({10, 10});
    EXPECT_TRUE(input.pointsAtButton());
    button.setEnabled(false);
    EXPECT_FALSE(input.pointsAtButton());
    button.setEnabled(true);
    ground.stage().add<Quad>(100, 100);
    EXPECT_FALSE(input.pointsAtButton());
}

TEST_F(Controls, a_button_whose_popup_turns_deaf_under_the_finger_does_not_click) {
    auto& popup = show<Container>("popup");
    probe->tap(&popup.add<Button>("Buy"), [this] { ++changes; });
    ground.runtime().input().press({10, 10});
    popup.setTouchable(false);
    ground.runtime().input().release({10, 10});
    EXPECT_EQ(changes, 0);
}

TEST_F(Controls, what_one_arrangement_changes_in_another_is_settled_in_the_same_frame) {
    auto& row = show<Group>("row", Arrangement{.kind = Arrangement::Horizontal});
    row.add<Quad>(40, 10);
    auto& second = row.add<Quad>(40, 10);
    ground.wait(0.1);
    probe->on(ground.stage().add<Group>(), CREATION_COMPLETE, [&] { row.addChildAt(make<Quad>(5, 10), 0); });
    ground.runtime().step();
    EXPECT_EQ(second.x(), 45);
}

TEST_F(Controls, a_screen_that_leads_on_while_it_is_made_leaves_only_the_next) {
    auto& navigator = show<ScreenNavigator>("navigator");
    navigator.addScreen("home", [] { return make<Screen>(); });
    navigator.addScreen("gate", [&] {
        navigator.showScreen("home");
        return make<Screen>();
    });
    navigator.showScreen("gate");
    EXPECT_EQ(navigator.numChildren(), 1);
    EXPECT_EQ(dynamic_cast<Screen&>(*navigator.activeScreen()).screenID(), "home");
}

}  // namespace
