#include "ui/cast/customers/SimplifiedCustomerView.h"

#include "board/objectives/orders/Customer.h"
#include "runtime/Runtime.h"
#include "services/sound/Sounds.h"
#include "ui/cast/customers/CustomerViewFSMBuilder.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {

std::unique_ptr<StateMachine> SimplifiedCustomerView::buildMachine() {
    return SimplifiedCustomerViewFSMBuilder::buildFSM(*this, armatureName());
}

void SimplifiedCustomerView::fillGlass() {
    showGlassFilledTo(double(collected()) / std::max(_baseGoal.value, 1));
}

void SimplifiedCustomerView::react(rt::Name trigger) {
    tell(messageFor(trigger));
    noteMood(trigger);
}

rt::Name SimplifiedCustomerView::messageFor(rt::Name trigger) {
    if (isComplete()) return CELEBRATE_EXIT;
    if (trigger == REACT_FAILED_LEVEL) return CustomerMessage::LOSE;
    if (trigger == REACT_KEEP_PLAYING) return CustomerMessage::IDLE;
    if (trigger == REACT_NERVOUS) return CustomerMessage::NERVOUS;
    if (trigger == REACT_RAINBOW || trigger == REACT_DRINK) return rt::runtime().random().pick(_reactions);
    if (_dizzyState == DIZZY_2) return _reactions.emplace_back(CELEBRATE_2);
    return _dizzyState == DIZZY_1 ? CELEBRATE_1 : rt::Name();
}

void SimplifiedCustomerView::animateObjectCollected(const GameObjectDef*) {
    countLanding();
    const bool served = _baseGoal.isComplete();
    if (served)
        complete();
    else
        react(reachesNextStage() ? rt::Name() : REACT_DRINK);
    playSound(served && _levelMode == "clear_tiles" ? Sounds::SOUND_CLEAR_TILE_COMPLETE
                                                    : Sounds::SOUND_PIECE_LANDING_01);
}

std::unique_ptr<StateMachine> SimplifiedCustomerViewFSMBuilder::buildFSM(CustomerView& view,
                                                                         std::string_view name) {
    using namespace SkeletonAnimationName;
    using FSMMessage::STATE_DONE;
    constexpr rt::Name SERVED = SimplifiedCustomerView::CELEBRATE_EXIT;

    auto machine = std::make_unique<StateMachine>(std::string(name) + " simplified customer view fsm");
    const AnimatedStates add(*machine, view);
    State& walk = add.playing("walk", CUSTOMER_WALK, StateMachine::Role::Start);
    State& enter = add.playing("enter", CUSTOMER_ENTER);
    State& idle = add.resting("idle", CUSTOMER_SOBER_LOOP);
    State& happy1 = add.playing("happy1", SIMP_CUST_HAPPY_01);
    State& happy2 = add.playing("happy2", SIMP_CUST_HAPPY_02);
    State& happyExit = add.walkingOut("happy_exit", SIMP_CUST_HAPPY_EXIT);
    State& idleToLose = add.playing("idle_to_lose", CUSTOMER_SOBER_TO_LOSE_SOBER);
    State& lose = add.resting("lose", CUSTOMER_LOSE_SOBER);
    State& loseToIdle = add.playing("lose_to_idle", CUSTOMER_LOSE_SOBER_TO_SOBER);
    State& idleToNervous = add.playing("idle_to_nervous", CUSTOMER_SOBER_TO_NERVOUS_SOBER);
    State& nervous = add.resting("nervous", CUSTOMER_NERVOUS_SOBER_LOOP);
    State& nervousToLose = add.playing("nervous_to_lose", CUSTOMER_NERVOUS_SOBER_TO_LOSE_SOBER);
    State& nervousToExit = add.playing("nervous_to_exit", SIMP_CUST_NERVOUS_SOBER_LOOP_TO_HAPPY_EXIT);

    walk.on(STATE_DONE, enter);
    enter.on(STATE_DONE, idle);
    idle.on(SERVED, happyExit)
        .on(SimplifiedCustomerView::CELEBRATE_1, happy1, 1)
        .on(SimplifiedCustomerView::CELEBRATE_2, happy2, 2)
        .on(CustomerMessage::LOSE, idleToLose, 5)
        .on(CustomerMessage::NERVOUS, idleToNervous, 10);
    happy1.on(SERVED, happyExit).on(STATE_DONE, idle, 1);
    happy2.on(SERVED, happyExit).on(STATE_DONE, idle, 1);
    idleToLose.on(SERVED, happyExit).on(STATE_DONE, lose, 1);
    lose.on(CustomerMessage::IDLE, loseToIdle);
    loseToIdle.on(STATE_DONE, idle);
    idleToNervous.on(SERVED, nervousToExit).on(STATE_DONE, nervous, 1);
    nervous.on(SERVED, nervousToExit).on(CustomerMessage::LOSE, nervousToLose, 1);
    nervousToLose.on(SERVED, happyExit).on(STATE_DONE, lose, 1);
    nervousToExit.on(STATE_DONE, happyExit);
    return machine;
}

}  // namespace game
