#include "runtime/clock/Tween.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Quad.h"
#include "support/Ground.h"

using namespace rt;

namespace {

struct Tweens : testing::Test, test::Ground {
    Ref<test::Probe> probe = make<test::Probe>();
    Ref<Quad> box = make<Quad>(10, 10);
    std::string heard;

    Tween& linear(double seconds) { return probe->tween(*box, seconds).ease(ease::Linear); }
};

TEST_F(Tweens, start_values_are_read_when_the_delay_ends) {
    linear(1).x(200).by(Property::Y, 10).delay(0.5).then([&] { heard += "done"; });
    box->setPosition(100, 5);
    wait(1);
    EXPECT_NEAR(box->x(), 150, 0.01);
    wait(0.5);
    EXPECT_EQ(box->position(), (Point{200, 15}));
    EXPECT_EQ(heard, "done");
    EXPECT_FALSE(isTweening(*box));
}

TEST_F(Tweens, the_newer_wins_a_property_and_the_others_run_on) {
    linear(2).x(200).alpha(0).then([&] { heard += "older"; });
    linear(2).y(50).then([&] { heard += "robbed"; });
    wait(1);
    linear(0.5).position({0, 0});
    wait(1);
    EXPECT_EQ(box->position(), Point{});
    EXPECT_EQ(box->alpha(), 0);
    EXPECT_EQ(heard, "older");
}

TEST_F(Tweens, a_yoyo_rests_between_runs_and_comes_home) {
    linear(1).x(100).yoyo().repeat(1).repeatDelay(0.5).startAt(0.5);
    for (const float expected : {100.f, 100.f, 50.f, 0.f, 0.f}) {
        wait(0.5);
        EXPECT_NEAR(box->x(), expected, 0.01);
    }
}

TEST_F(Tweens, stopping_never_completes) {
    const auto complete = [&] { heard += "completed"; };
    linear(1).x(100).y(100).then(complete);
    wait(0.5);
    stopTweens(*box, Property::X);
    wait(0.25);
    stopTweens(*box);
    wait(1);
    EXPECT_NEAR(box->x(), 50, 0.01);
    EXPECT_NEAR(box->y(), 75, 0.01);

    linear(1).x(0).then(complete);
    box = nullptr;
    wait(2);
    EXPECT_EQ(heard, "");
}

TEST_F(Tweens, a_flight_keeps_an_even_speed_and_finds_a_target_that_moves) {
    const Path arc = Path::bezier({{0, 0}, {0, 300}, {100, 300}});
    EXPECT_NEAR((arc.at(0.1f) - arc.at(0.05f)).length(), (arc.at(0.95f) - arc.at(0.9f)).length(), 0.1);

    Point glass{100, 300};
    linear(1).along(arc).turning().homing([&] { return glass; });
    wait(0.5);
    glass = {400, 250};
    wait(0.5);
    EXPECT_NEAR((box->position() - glass).length(), 0, 0.01);
    EXPECT_NEAR(box->rotation(), 0, 0.1);
}

TEST_F(Tweens, a_timeline_repeats_its_steps_in_order_and_can_be_paused) {
    Timeline& hop = probe->timeline();
    hop.append(*box, 0.5).by(Property::Y, -20).then([&] { heard += "up "; });
    hop.wait(0.25).append(*box, 0.25).y(0);
    hop.call([&] { heard += "down "; }).repeat(1).then([&] { heard += "end"; });
    wait(1.6);
    EXPECT_EQ(box->y(), -20);

    RunningTweens running = RunningTweens::gather();
    running.pause();
    wait(5);
    EXPECT_EQ(heard, "up down up ");
    running.resume();
    wait(0.5);
    EXPECT_EQ(heard, "up down up down end");
}

TEST_F(Tweens, steps_that_overlap_play_alike_in_every_run) {
    Timeline& sway = probe->timeline().endless();
    sway.append(*box, 1).x(100).ease(ease::Linear);
    sway.at(0.5, *box, 0.5).x(0);
    for (int run = 0; run < 3; ++run) {
        wait(0.25);
        EXPECT_NEAR(box->x(), 25, 0.1) << run;
        wait(0.75);
    }
}

TEST_F(Tweens, a_timeline_that_pauses_itself_waits_before_its_next_step) {
    Timeline& scene = probe->timeline();
    scene.append(*box, 0.1).x(10);
    scene.call([&] { scene.pause(); }).call([&] { heard += "next "; }).then([&] { heard += "end"; });
    wait(1);
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(isTweening(*box));
    scene.resume();
    wait(0.1);
    EXPECT_EQ(heard, "next end");
}

TEST_F(Tweens, a_callback_may_stop_replace_or_outlive_its_own_tween) {
    linear(1).x(100).onUpdate([&, word = std::string(40, 'x')] {
        stopTweens(*box);
        linear(0.1).x(7).then([&] { box = nullptr; });
        heard += word;
    });
    Timeline& doomed = probe->timeline();
    doomed.wait(0.5).call([&] { probe->scope().end(); }).call([&] { heard += "too late"; });
    wait(2);
    EXPECT_FALSE(box);
    EXPECT_EQ(heard, std::string(40, 'x'));
}

TEST_F(Tweens, a_width_that_overshoots_zero_does_not_mirror_the_picture) {
    box->setWidth(0);
    linear(1).width(50).ease(ease::BackIn);
    for (int frame = 0; frame < 60; ++frame) {
        runtime().step();
        ASSERT_GE(box->scaleX(), 0);
    }
}

TEST(Eases, each_has_its_shape) {
    const std::pair<const char*, float> halfway[] = {
        {"linear", 0.5f},      {"quadOut", 0.75f}, {"cubicIn", 0.125f}, {"sineInOut", 0.5f},
        {"expoOut", 0.969f},   {"circIn", 0.134f}, {"backOut", 1.088f}, {"elasticOut", 1.016f},
        {"bounceOut", 0.766f}, {"step", 0}};
    for (const auto& [name, expected] : halfway)
        EXPECT_NEAR((*ease::named(name))(0.5f), expected, 0.001) << name;
}

TEST(Eases, a_strong_elastic_sets_off_towards_its_end) {
    const Ease wobble = ease::elastic(Ease::Mode::Out, 2, 0.2f);
    EXPECT_NEAR(wobble(1 / 60.f), 1, 0.001);
    EXPECT_NEAR(wobble(4 / 60.f), 2.26, 0.001);
}

TEST_F(Tweens, a_clip_completes_each_run_and_reverses_from_the_picture_shown) {
    const auto clip = make<FrameClip>(std::vector<Texture>(4), 10);
    clip->setLoopDelay(0.6);
    probe->on(*clip, COMPLETE, [&] { heard += "run "; });
    clip->play();
    wait(1.15);
    EXPECT_EQ(clip->currentFrame(), 1);
    clip->setLoop(false);
    clip->reverse();
    EXPECT_EQ(clip->currentFrame(), 2);
    wait(3);
    EXPECT_EQ(heard, "run run ");
    EXPECT_EQ(clip->currentFrame(), 3);
}

}  // namespace
