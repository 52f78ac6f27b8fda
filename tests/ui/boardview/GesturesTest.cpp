/*
 * Feeds strokes into the touch input and writes down which gestures are reported, as one string.
 * The recognizers are added by each case, since the order in which they are added is part of what
 * is checked.
 */
#include "runtime/display/Quad.h"
#include "runtime/touch/Input.h"
#include "support/Ground.h"
#include "ui/boardview/gesture/GestureManager.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct Gestures : testing::Test {
    Gestures() {
        ear->on(*gestures, GestureEvent::SWIPE,
                [this](const GestureEvent& swipe) { heard += nameOf(swipe.swipeDirection); });
        ear->on(*gestures, GestureEvent::TAP, [this] { heard += "tap"; });
        ear->on(*gestures, GestureEvent::DRAG, [this] { heard += "drag "; });
    }

    // Empties the record as it returns it, so that strokes do not run into each other.
    std::string stroke(rt::Point by) {
        input.press(START);
        input.move(START + by);
        input.release(START + by);
        return std::exchange(heard, {});
    }

    static constexpr rt::Point START{200, 200};
    // Stands before input and gestures, which are made from it: members are initialised in the
    // order of their declaration.
    test::Ground ground;
    rt::Input& input = ground.runtime().input();
    rt::Ref<GestureManager> gestures = rt::make<GestureManager>(ground.stage().add<rt::Quad>(400.f, 400.f));
    rt::Ref<test::Probe> ear = rt::make<test::Probe>();
    std::string heard;
};

TEST_F(Gestures, a_stroke_is_a_swipe_or_a_tap_and_never_both) {
    gestures->addGestureRecognizer(rt::make<Match3SwipeGestureRecognizer>());
    gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    // A stroke must go more than 5 and mostly along one axis: 8 to 4 is enough, 7 to 4 is not.
    const std::pair<rt::Point, const char*> cases[] = {{{5, 0}, "tap"},   {{5.1f, 0}, "E"}, {{0, 6}, "S"},
                                                       {{1, -9}, "N"},    {{-8, 4}, "W"},   {{7, 4}, "tap"},
                                                       {{30, 30}, "tap"}, {{40, 40}, "E"}};
    for (const auto& [by, expected] : cases) EXPECT_EQ(stroke(by), expected) << by.x << ", " << by.y;
}

TEST_F(Gestures, a_drag_leaves_a_short_touch_to_the_tap_before_it) {
    gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    gestures->addGestureRecognizer(rt::make<DragGestureRecognizer>());
    // This stroke is about 69 long and still a tap, so the limit of 50 holds for each axis by
    // itself.
    EXPECT_EQ(stroke({49, 49}), "drag tap");
    EXPECT_EQ(stroke({50, 0}), "drag ");
}

TEST_F(Gestures, a_touch_that_is_taken_away_is_no_tap) {
    gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    input.press(START);
    input.cancelTouches();
    EXPECT_EQ(heard, "");
}

}  // namespace
