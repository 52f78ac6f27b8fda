#include "ui/StepRunner.h"

#include "runtime/touch/Input.h"
#include "support/Game.h"
#include "ui/popups/GenericPopup.h"

#include <gtest/gtest.h>

namespace {

using namespace game;

// Steps "a" and "c" report at once; "b" keeps its `Done` and locks the input.
struct Flow {
    Flow() {
        runner->add({"a", [this](StepRunner::Done done) { trace += "a", done(); }});
        runner->add({"b", [this](StepRunner::Done done) { trace += "b", doneB = done; },
                     StepRunner::Input::Locked, 5});
        runner->add({"c", [this](StepRunner::Done done) { trace += "c", done(); }});
    }
    static bool locked() { return rt::runtime().input().locked(); }

    std::string trace;
    StepRunner::Done doneB;
    rt::Ref<StepRunner> runner = rt::make<StepRunner>("test", [this] { trace += "."; });
};

TEST(StepRunner, takes_one_report_from_each_step_and_can_be_entered_anywhere) {
    test::Game game;
    game.toTitle();
    Flow flow;
    flow.runner->start();
    flow.runner->continueAfter("a");
    EXPECT_EQ(flow.trace, "ab");
    EXPECT_TRUE(Flow::locked());

    const StepRunner::Done first = flow.doneB;
    first();
    first();
    EXPECT_EQ(flow.trace, "abc.");
    EXPECT_FALSE(Flow::locked());

    flow.runner->continueAfter("a");
    first();
    EXPECT_EQ(flow.runner->currentStep(), "b");
    flow.runner->continueAfter("nobody");
    EXPECT_EQ(flow.trace, "abc.b.");

    flow.runner->start();
    flow.runner = nullptr;
    flow.doneB();
    EXPECT_FALSE(Flow::locked());
}

TEST(StepRunner, passes_over_a_silent_step_but_gives_the_player_time_for_a_popup) {
    test::Game game;
    game.toTitle();
    Flow flow;
    flow.runner->start();
    const auto popup = game.open<GenericPopup>("", "");
    game.wait(20);
    EXPECT_FALSE(Flow::locked());
    popup->closePopUp();
    game.wait(4);
    EXPECT_TRUE(Flow::locked());
    game.wait(2);
    EXPECT_EQ(flow.trace, "abc.");
    EXPECT_TRUE(game.complainedOf("\"b\""));
}

TEST(StepRunner, goes_on_after_a_step_that_throws) {
    test::Game game;
    game.expectUncaughtErrors();
    game.toTitle();
    bool ended = false;
    const auto runner = rt::make<StepRunner>("test", [&] { ended = true; });
    runner->add(
        {"spilt", [](StepRunner::Done) { throw std::runtime_error("juice"); }, StepRunner::Input::Locked});
    runner->start();
    EXPECT_TRUE(ended && !Flow::locked());
}

}  // namespace
