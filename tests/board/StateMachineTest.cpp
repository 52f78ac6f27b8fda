/*
 * Drives a machine of three states by hand and reads back the name of the current one. A message
 * is noted when it arrives and acted on at the next onFrame, while an interrupt switches within
 * its own call. gtest builds the fixture anew for each test, so no transition carries over.
 */
#include "board/fsm/StateMachine.h"

namespace {

using namespace game;

constexpr rt::Name GO = "go", OTHER = "other";

struct Machines : testing::Test {
    StateMachine machine;
    State& a = machine.addState("a", StateMachine::Role::Start);
    State& b = machine.addState("b");
    State& c = machine.addState("c");

    std::string tick(double seconds = 0) {
        machine.onFrame(seconds);
        return machine.getCurrentState();
    }
};

TEST_F(Machines, a_message_switches_at_the_next_tick_and_is_not_kept_for_a_later_state) {
    a.on(GO, b);
    b.on(OTHER, c);
    EXPECT_EQ(machine.getCurrentState(), "null");
    machine.start();
    machine.handleMessage(GO);
    machine.handleMessage(OTHER);
    EXPECT_EQ(machine.getCurrentState(), "a");
    EXPECT_EQ(tick(), "b");
    EXPECT_EQ(tick(), "b");
}

TEST_F(Machines, the_lowest_priority_fires_and_the_loser_is_forgotten_on_return) {
    // Both messages wait when the tick comes. GO goes before the priority of 10, and of its two
    // transitions the one added first wins. The last tick stays in a, so OTHER did not outlast the
    // detour.
    a.on(OTHER, c, 10).on(GO, b).on(GO, c);
    b.after(0, a);
    machine.start();
    machine.handleMessage(OTHER);
    machine.handleMessage(GO);
    EXPECT_EQ(tick(), "b");
    EXPECT_EQ(tick(), "a");
    EXPECT_EQ(tick(), "a");
}

TEST_F(Machines, time_counts_only_while_the_machine_runs) {
    bool late = false;
    a.addTransition<ConditionalTimeTransition>(
        &b, &c, [&] { return late; }, 0, 0.5);
    machine.start();
    // The running ticks add up to 0.4 and then 0.6 seconds, which passes 0.5; the 9 seconds while
    // stopped do not count.
    EXPECT_EQ(tick(0.2), "a");
    machine.stop();
    EXPECT_EQ(tick(9), "a");
    machine.resume();
    EXPECT_EQ(tick(0.2), "a");
    late = true;
    EXPECT_EQ(tick(0.2), "b");
}

TEST_F(Machines, a_conditional_message_takes_the_branch_of_the_last_message) {
    bool first = true;
    a.addTransition<ConditionalMessageTransition>(
        &b, &c, [&] { return first; }, 0, GO);
    machine.start();
    machine.handleMessage(GO);
    first = false;
    // The condition is read as a message comes in, even one of another name. It is false here, so
    // c is chosen although it is true again at the tick.
    machine.handleMessage(OTHER);
    first = true;
    EXPECT_EQ(tick(), "c");
}

TEST_F(Machines, work_that_is_done_on_entry_is_heard) {
    SendMessageOnCB& done = a.addComponent<SendMessageOnCB>(FSMMessage::STATE_DONE);
    a.does([&] { done.cbFn(); }).on(FSMMessage::STATE_DONE, b);
    machine.start();
    EXPECT_EQ(tick(), "b");
}

TEST_F(Machines, a_parent_leaves_in_the_tick_in_which_its_sub_machine_ends) {
    StateMachine& inner = machine.addSubMachine("inner");
    State& work = inner.addState("work", StateMachine::Role::Start);
    State& end = inner.addState("end");
    work.on(GO, end);
    // Entering end tells the outer machine, which must still act on it in the same tick.
    end.addComponent<SendFSMMessage>(machine, FSMMessage::FSM_DONE);
    a.runs(inner).on(FSMMessage::FSM_DONE, b);

    machine.start();
    EXPECT_EQ(tick(), "a: work");
    machine.handleMessage(GO);
    EXPECT_EQ(tick(), "b");
}

TEST_F(Machines, an_interrupt_leaves_at_once) {
    std::string steps;
    a.doesOnExit([&] { steps += "left a, "; });
    c.does([&] { steps += "entered c"; });
    machine.addInterrupt(GO, b);
    machine.addInterrupt(GO, c);
    machine.start();
    machine.interrupt(OTHER);
    // Of two interrupts for the same message the later one wins, and no tick is needed.
    machine.interrupt(GO);
    EXPECT_EQ(steps, "left a, entered c");
}

}  // namespace
