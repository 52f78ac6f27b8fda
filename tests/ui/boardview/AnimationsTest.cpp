#include "services/Singleton.h"
#include "support/Ground.h"
#include "ui/boardview/animation/AnimationDropUtil.h"
#include "ui/boardview/animation/AnimationManager.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

TEST(DropTiming, a_move_takes_the_time_of_its_ease) {
    const struct {
        double cells, accelerated, linear, slower, plain;
    } cases[] = {{0, 0, 0, 0, 0},
                 {1, 0.2, 0.0714, 0.2, 0.125},
                 {2, 0.2829, 0.1429, 0.4, 0.25},
                 {8, 0.7114, 0.5714, 1.6, 1}};
    for (const auto& [cells, accelerated, linear, slower, plain] : cases) {
        EXPECT_NEAR(AnimationDropUtil::getTimeByEase(cells, DropEase::DROP_ACC), accelerated, 1e-4);
        EXPECT_NEAR(AnimationDropUtil::getTimeByEase(cells, DropEase::DROP_LINEAR), linear, 1e-4);
        EXPECT_NEAR(AnimationDropUtil::getTimeByEase(cells, DropEase::DROP_SLOWER_SPEED), slower, 1e-4);
        EXPECT_NEAR(AnimationDropUtil::getTimeByEase(cells, DropEase::DEFAULT), plain, 1e-4);
    }
    EXPECT_NEAR(AnimationDropUtil::dropAccEase(0.5, 1), 0.418605, 1e-6);
}

struct AnimationQueue : testing::Test {
    AnimationQueue() {
        ear->on(bus(), AnimationManager::PRE_COMPLETE, [this] { story += "pre "; });
        ear->on(bus(), AnimationManager::COMPLETE, [this] { story += "complete"; });
    }
    void queue(std::string name, ObjectId piece, double offset, double seconds) {
        animations.queueAnimation({{piece}, offset, [this, name, seconds] {
                                       story += name + std::to_string(tenths) + " ";
                                       return seconds;
                                   }});
    }
    void run(int steps) {
        for (; steps > 0; --steps) animations.advance(++tenths == 0 ? 0 : 0.1);
    }

    test::Ground ground;
    AnimationManager& animations = Singleton::animationManager();
    rt::Ref<test::Probe> ear = rt::make<test::Probe>();
    std::string story;
    int tenths = -1;
};

TEST_F(AnimationQueue, a_piece_plays_its_animations_in_turn_and_the_end_is_told_once) {
    queue("a", {1, 1}, 0.2, 0.3);
    queue("b", {1, 1}, 0, 0.1);
    queue("c", {2, 1}, 0.1, 0);
    run(6);
    EXPECT_EQ(story, "c1 a2 b5 ");
    run(5);
    EXPECT_EQ(story, "c1 a2 b5 pre complete");
}

TEST_F(AnimationQueue, nothing_reports_into_the_next_level) {
    queue("a", {1, 1}, 0, 0.3);
    queue("b", {1, 1}, 0, 0.3);
    run(1);
    animations.reset();
    run(10);
    EXPECT_EQ(story, "a0 ");
}

}  // namespace
