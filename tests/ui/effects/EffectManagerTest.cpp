/*
 * Runs the animation presets of the effect manager on an image and samples its properties while
 * simulated time passes. A table gives each preset a start function, the time of its callback and
 * the values expected on the way. Two tests walk through that table: one lets the presets finish,
 * the other removes the target early. The remaining tests cover effects with results of their own,
 * such as a text counter, an exchanged texture and a firework.
 */
#include "ui/effects/EffectManager.h"

#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "support/Ground.h"

#include <gtest/gtest.h>

namespace {

using game::EffectManager;
using rt::Point;
using Done = EffectManager::Done;
using Target = rt::Image;

EffectManager& effects() {
    return EffectManager::instance();
}

struct Look {
    double time;
    rt::Property property;
    float value;
};

struct Preset {
    const char* name;
    // A plain function pointer, so the lambdas in the table cannot capture and reach the manager
    // through effects().
    void (*start)(Target&, Done);
    // When the callback is due, counted over all phases. The entry "in a time line" has a part
    // that starts at 1 and runs 0.5, hence 1.5, although that part is listed first.
    double seconds;
    // May be empty, as for "flash"; then the callback and the tidy stage are still checked. The
    // values include the easing: "fade" is at 0.125 half way, which is 0.5 cubed, where an even
    // fade would be at 0.5.
    std::vector<Look> looks;
};

using enum rt::Property;

// clang-format off
const Preset PRESETS[] = {
    {"fade", [](Target& t, Done d) { effects().fadeAlpha(t, 0, 1, 1, std::move(d)); },
     1, {{0.5, Alpha, 0.125}, {1, Alpha, 1}}},
    {"flash", [](Target& t, Done d) { effects().flashTarget(t, 1, 1, rt::WHITE, std::move(d)); }, 1, {}},
    {"bounce", [](Target& t, Done d) { effects().moveFromToWithBounce(t, {}, {50, 0}, {80, 0}, 1.5, std::move(d)); },
     1.5, {{1, X, 80}, {1.5, X, 50}}},
    {"arc", [](Target& t, Done d) { effects().moveToCurved(t, {0, 10}, {100, 30}, -60, {}, 1, std::move(d)); },
     1, {{0.5, X, 50}, {0.5, Y, -50}, {1, Y, 30}}},
    {"soft curve", [](Target& t, Done d) { effects().softCurvedAnimation(t, {{50, 100}, {100, 0}}, 1, std::move(d)); },
     1, {{0.5, Y, 50}, {1, X, 100}}},
    {"jump", [](Target& t, Done d) { effects().jumpAndBounce(t, {0, -90}, 2, 3, 1.5, std::move(d)); },
     2, {{0.5, Y, -90}, {1.25, Y, -30}, {1.75, Y, -10}, {2, Y, 0}}},
    {"shakes", [](Target& t, Done d) { effects().shakeMoveMultiple(t, 9, 15, 1.5, std::move(d)); },
     1.5, {{0.1, X, 0}, {1.5, Y, 0}}},
    {"swings", [](Target& t, Done d) { effects().shakeRotation(t, 0.5, 1, 2, std::move(d)); },
     3, {{1, Rotation, -0.5}, {2.5, Rotation, 0.5}, {3, Rotation, 0}}},
    {"small base", [](Target& t, Done d) { effects().scaleAndBackToOriginalScale(t, {0.5, 0.5}, {2, 2}, 1, std::move(d)); },
     1, {{0.5, ScaleX, 2}, {1, ScaleY, 1}}},
    {"show up", [](Target& t, Done d) { effects().showUpScale(t, {}, {2, 2}, {1.5, 1.5}, 1, std::move(d)); },
     1, {{0.8, ScaleX, 3}, {1, ScaleX, 2}}},
    {"three bounces", [](Target& t, Done d) { effects().scaleDownAndBounce(t, {3, 3}, {1, 1}, {1, 0.6}, 3, 2, std::move(d)); },
     2.25, {{0.75, ScaleY, 0.6}, {1.5, ScaleY, 0.2}, {1.5, ScaleX, 1}, {2.25, ScaleY, 1}}},
    {"no bounce", [](Target& t, Done d) { effects().scaleDownAndBounce(t, {3, 3}, {1, 1}, {0.5, 0.5}, 0, 1, std::move(d)); },
     1, {{1, ScaleX, 1}}},
    {"flip", [](Target& t, Done d) { effects().flipEffect(t, 1.2, {}, std::move(d)); },
     1, {{0.6, ScaleX, 0}, {1, ScaleX, 1}}},
    {"from and to", [](Target& t, Done d) { effects().moveFromTo(t, {20, 0}, {60, 0}, 1, std::move(d)); },
     1, {{0.5, X, 50}, {1, X, 60}}},
    {"there and back", [](Target& t, Done d) { effects().moveAndReturn(t, {5, 0}, {60, 0}, 1, std::move(d)); },
     1, {{0.5, X, 60}, {1, X, 5}}},
    {"facing its way", [](Target& t, Done d) { effects().softCurvedAnimationWithRotation(t, {{50, 0}, {100, 0}}, 90, 1, std::move(d)); },
     1, {{0.5, Rotation, 1.57}, {1, X, 100}}},
    {"nod", [](Target& t, Done d) { effects().rotateAndBackToOriginalRotation(t, 1, 1, std::move(d)); },
     1, {{0.5, Rotation, 1}, {1, Rotation, 0}}},
    {"whole turn", [](Target& t, Done d) { effects().rotate(t, 3.1416, 2, {}, 1, std::move(d)); },
     1, {{0.25, Rotation, 1.57}, {0.75, Rotation, -1.57}}},
    {"elastic", [](Target& t, Done d) { effects().scaleUpWithElastic(t, {}, {2, 2}, {1.5, 1.5}, 1, std::move(d)); },
     1, {{0.5, ScaleX, 3}, {1, ScaleY, 2}}},
    {"in a time line", [](Target& t, Done d) { effects().addAnimationsInTimeLine({{1, t, 0.5, [](rt::Tween& w) { w.x(40); }},
                                                                                {0, t, 0.5, [](rt::Tween& w) { w.x(10); }}}, std::move(d)); },
     1.5, {{0.75, X, 10}, {1.5, X, 40}}},
};
// clang-format on

TEST(Effects, a_preset_goes_through_its_phases_and_calls_back_once_at_its_end) {
    test::Ground ground;
    for (const Preset& preset : PRESETS) {
        SCOPED_TRACE(preset.name);
        auto& target = ground.stage().add<Target>();
        double now = 0;
        std::vector<double> calls;
        // Stores the time of the call, so that one list shows both how often and when it came.
        preset.start(target, [&] { calls.push_back(now); });

        // Goes on for a second after the expected end, so that a repeated callback would be
        // caught.
        while (now < preset.seconds + 1) {
            // The clock moves before the step, so a callback made within the step is recorded with
            // the time at which the step ends.
            now += 0.05;
            ground.runtime().step(0.05);
            for (const Look& look : preset.looks) {
                // Repeated adding of 0.05 is not exact, so times are compared with a tolerance
                // well below one step.
                if (std::abs(look.time - now) > 0.01) continue;
                EXPECT_NEAR(rt::propertyOf(target, look.property), look.value, 0.02) << "at " << now;
            }
        }
        // Has to stop the test on failure, because the next line reads the first element.
        ASSERT_EQ(calls.size(), 1u);
        EXPECT_NEAR(calls[0], preset.seconds, 0.01);
        target.removeFromParent();
        // Whatever a preset put on the stage besides the target must be gone too.
        EXPECT_EQ(ground.stage().numChildren(), 0);
    }
}

TEST(Effects, a_preset_whose_target_has_ended_never_calls_back) {
    test::Ground ground;
    for (const Preset& preset : PRESETS) {
        auto& target = ground.stage().add<Target>();
        preset.start(target, [&] { ADD_FAILURE() << preset.name; });
        // Shorter than the shortest preset, 1 second, so the effect is still under way when its
        // target goes. The 4 seconds after the removal exceed the longest, 3 seconds, so a late
        // callback would show up.
        ground.wait(0.2);
        target.removeFromParent();
        ground.wait(4);
    }
}

TEST(Effects, an_endless_swing_goes_on_until_its_tweens_are_killed) {
    test::Ground ground;
    auto& target = ground.stage().add<Target>();
    effects().shakeRotation(target, 1, 1, EffectManager::WITHOUT_END);
    // At 10.5 seconds the swing stands at its full angle of 1, which makes it easy to see whether
    // it moves afterwards.
    ground.wait(10.5);
    EXPECT_NEAR(target.rotation(), 1, 0.05);
    // The list may hold null entries. Killing freezes the target where it is; the rotation does
    // not go back to 0.
    EffectManager::killTweens({nullptr, &target});
    ground.wait(0.5);
    EXPECT_NEAR(target.rotation(), 1, 0.05);
}

TEST(Effects, a_counter_climbs_in_whole_numbers_and_jumps_down) {
    test::Ground ground;
    auto& field = ground.stage().add<rt::TextField>(100, 30, "0");
    effects().counterNumber(field, 121);
    ground.wait(0.5);
    // The climb starts fast and slows down: an even one would show 60 at this point. The text has
    // no fraction at any checked moment.
    EXPECT_EQ(field.text(), "90");
    ground.wait(0.5);
    EXPECT_EQ(field.text(), "121");
    // A lower number is shown at once, without counting down; 0.1 seconds would be too short for a
    // climb like the one before.
    effects().counterNumber(field, 7);
    ground.wait(0.1);
    EXPECT_EQ(field.text(), "7");
}

TEST(Effects, a_picture_is_exchanged_while_it_stands_edge_on_and_keeps_its_size) {
    test::Ground ground;
    // The new texture is looked up by name, so its scene is loaded before the effect starts.
    game::Singleton::assetLoader().loadSceneAtOnce("perm");
    auto& image = ground.stage().add<Target>(rt::Texture::fromBitmap(rt::Bitmap(30, 20)));
    effects().transformImageScaleEffect(image, "firework_grey10", {1.5, 1}, 1.2);
    // Just before the middle of the 1.2 seconds, at 0.6, the old picture must still be there.
    ground.wait(0.55);
    EXPECT_NE(image.texture().name(), rt::Name("firework_grey10"));
    ground.wait(1);
    EXPECT_EQ(image.texture().name(), rt::Name("firework_grey10"));
    // The size is that of the first bitmap, 30 by 20, whatever the size of the new texture.
    EXPECT_EQ(image.bounds().size(), (rt::Size{30, 20}));
}

TEST(Effects, a_firework_shows_its_frames_and_leaves_nothing) {
    test::Ground ground;
    game::Singleton::assetLoader().loadSceneAtOnce("perm");
    effects().animateFireworks(ground.stage(), 0xff0000, 1, 1.3);
    ground.wait(0.52);
    // The firework has to be on the stage at this moment, as its first child, and be an image, or
    // the cast would not hold.
    EXPECT_EQ(static_cast<Target&>(ground.stage().childAt(0)).texture().name(), rt::Name("firework_grey10"));
    ground.wait(1);
    EXPECT_EQ(ground.stage().numChildren(), 0);
    EXPECT_FALSE(ground.complainedOf("firework"));
}

}  // namespace
