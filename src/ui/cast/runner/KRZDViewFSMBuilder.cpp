#include "ui/cast/runner/KRZDView.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {

std::unique_ptr<StateMachine> KRZDViewFSMBuilder::buildFSM(KRZDView& view, std::string_view name) {
    using namespace SkeletonAnimationName;
    using FSMMessage::STATE_DONE;
    constexpr rt::Name WIN = KRZDView::WIN, CHASE = KRZDView::CHASE1_START,
                       RUN_ON_BOARD = KRZDView::RUN_ON_BOARD;
    constexpr rt::Name RUN_WITH = KRZDView::RUN_WITH, RUN_WITHOUT = KRZDView::RUN_WITHOUT;

    auto machine = std::make_unique<StateMachine>(std::string(name) + " krzd view fsm");
    const auto playing = [&](rt::Name animation) -> State& {
        return machine->addState(animation.text()).does([&view, animation] {
            view.playAnimation(animation);
        });
    };
    const auto cued = [&](rt::Name animation) -> State& {
        return playing(animation).does([&view] { view.takeCue(); });
    };
    const auto holding = [&](rt::Name state) -> State& {
        return machine->addState(state.text()).does([&view] { view.setEnterAnimReady(); });
    };
    State& start = machine->addState("start", StateMachine::Role::Start);
    State& hideWithout = playing(KRZD_HIDE);
    State& hideWith = playing(KRZD_HIDE);
    State& holdingWithout = holding(KRZD_RUN_HOLDING_PATTERN_WITHOUT);
    State& holdingWith = holding(KRZD_RUN_HOLDING_PATTERN_WITH);
    State& runInWithout = playing(KRZD_RUN_IN_WITHOUT_PIMBLE);
    State& runInWith = playing(KRZD_RUN_IN_WITH_PIMBLE);
    State& enter = playing(KRZD_ENTER);
    State& idle = playing(KRZD_IDLE).does([&view] { view.allowInput(); });
    State& idleNervous = playing(KRZD_IDLE_NERVOUS);
    State& nervous = playing(KRZD_NERVOUS);
    State& nervousWin = playing(KRZD_NERVOUS_WIN);
    State& nervousLose = playing(KRZD_NERVOUS_LOSE);
    State& lose = playing(KRZD_LOSE);
    State& loseIdle = playing(KRZD_LOSE_IDLE);
    State& idleWin = playing(KRZD_IDLE_WIN).does([&view] { view.allowInput(); });
    State& win = playing(KRZD_WIN);
    State& end = machine->addState("end").does([&view] { view.leave(); });
    State& runOffWithout = cued(KRZD_RUN_OFF);
    State& runOffWith = cued(KRZD_RUN_OFF);
    State& enterChase = cued(KRZD_ENTER_CHASE).does([&view] { view.allowInput(); });
    State& chase = playing(KRZD_CHASE_01);

    start.on(RUN_WITHOUT, hideWithout).on(RUN_WITH, hideWith);
    hideWithout.on(STATE_DONE, holdingWithout, 5).on(CHASE, enterChase, 4).on(RUN_WITHOUT, runOffWithout, 8);
    hideWith.on(STATE_DONE, holdingWith, 5).on(CHASE, enterChase, 4);
    holdingWithout.on(RUN_ON_BOARD, runInWithout);
    holdingWith.on(RUN_ON_BOARD, runInWith);
    runInWithout.on(STATE_DONE, enter, 5);
    runInWith.on(STATE_DONE, idle, 5);
    enter.on(STATE_DONE, idle, 5).on(CHASE, enterChase, 4);
    idle.on(CHASE, enterChase, 10).on(REACT_NERVOUS, idleNervous, 5);
    idleNervous.on(STATE_DONE, nervous, 5).on(CHASE, enterChase, 4);
    nervous.on(KRZDView::LOSE, nervousLose, 5).on(CHASE, enterChase, 4).on(WIN, nervousWin);
    nervousWin.on(STATE_DONE, win);
    nervousLose.on(STATE_DONE, lose, 5).on(RUN_ON_BOARD, runInWithout, 1).on(WIN, win);
    lose.on(KRZDView::IDLE, loseIdle, 5).on(RUN_ON_BOARD, runInWithout, 1).on(WIN, win);
    loseIdle.on(STATE_DONE, idle, 5).on(CHASE, enterChase, 4);
    idleWin.on(STATE_DONE, win);
    win.on(STATE_DONE, end);
    runOffWithout.on(STATE_DONE, holdingWithout, 5);
    runOffWith.on(STATE_DONE, holdingWith, 5);
    enterChase.on(STATE_DONE, chase, 5);
    chase.on(STATE_DONE, hideWithout, 5);

    for (State* standing : {&idle, &idleNervous, &nervous, &loseIdle})
        standing->on(RUN_WITHOUT, runOffWithout, 8).on(RUN_WITH, runOffWith, 8);
    for (State* calm : {&hideWithout, &hideWith, &enter, &idle, &idleNervous, &loseIdle, &enterChase, &chase})
        calm->on(WIN, idleWin);
    return machine;
}

}  // namespace game
