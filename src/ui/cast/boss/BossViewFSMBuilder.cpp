#include "ui/cast/boss/BossView.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {

std::unique_ptr<StateMachine> BossViewFSMBuilder::buildFSM(BossView& view, std::string_view name) {
    using namespace SkeletonAnimationName;
    using FSMMessage::STATE_DONE;
    constexpr rt::Name KNOCKOUT = BossView::KNOCKOUT, ATTACK = BossView::ATTACK;
    constexpr rt::Name TELEGRAPH = BossView::TELEGRAPH, STUN = BossView::STUN;

    auto machine = std::make_unique<StateMachine>(std::string(name) + " boss view fsm");
    const auto playing = [&](const char* state, rt::Name animation) -> State& {
        return machine->addState(state).does([&view, animation] { view.playAnimation(animation); });
    };
    const auto cued = [&](const char* state, rt::Name animation) -> State& {
        return playing(state, animation).does([&view] { view.takeCue(); });
    };
    State& start = machine->addState("start", StateMachine::Role::Start);
    State& enter = playing("enter", BossView::ENTER);
    State& idle = playing("idle", BOSS_IDLE_LOOP);
    State& hitIdle = playing("hit-idle_trans", BOSS_HIT_TO_IDLE);
    State& hitStun = playing("hit-stun_trans", BOSS_HIT_TO_STUN);
    State& idleTele = playing("idle-tele_trans", BOSS_IDLE_TO_TELEGRAPH);
    State& telegraph = playing("telegraph", BOSS_TELEGRAPH_LOOP);
    State& teleStun = playing("tele-stun_trans", BOSS_TELEGRAPH_TO_STUN);
    State& attack = cued("attack", BOSS_ATTACK);
    State& stunned = playing("stunned", BOSS_STUN_LOOP);
    State& stunIdle = playing("stun-idle_trans", BOSS_STUN_TO_IDLE);
    State& hitKo = cued("hit-ko_trans", BOSS_HIT_TO_WIN);
    State& teleWin = cued("tele-win_trans", BOSS_TELEGRAPH_TO_WIN);
    State& stunWin = cued("stun-win", BOSS_STUN_TO_WIN);
    State& knockout = machine->addState("knockout").does([&view] { view.animateBoardReset(); });
    State& returnWait = machine->addState("returnWait").does([&view] { view.onViewCleared(); });
    State& returnAnim = playing("returnAnim", BOSS_RETURN);
    State& waitTillClose = machine->addState("waitTillClose");
    State& end = machine->addState("end").does([&view] {
        view.onViewCleared();
        view.leave();
    });

    start.on(BossView::ENTER, enter);
    enter.on(STATE_DONE, idle);
    idle.on(KNOCKOUT, hitKo)
        .on(STATE_DONE, idle)
        .on(STUN, hitStun, 2)
        .on(TELEGRAPH, idleTele, 5)
        .on(BossView::HIT, hitIdle, 10);
    hitIdle.on(KNOCKOUT, hitKo).on(ATTACK, attack, 1).on(TELEGRAPH, idleTele, 2).on(STATE_DONE, idle, 10);
    hitStun.on(KNOCKOUT, hitKo).on(ATTACK, attack, 1).on(STATE_DONE, stunned, 1).on(TELEGRAPH, idleTele, 2);
    idleTele.on(KNOCKOUT, hitKo).on(ATTACK, attack, 1).on(STATE_DONE, telegraph, 2);
    telegraph.on(KNOCKOUT, teleWin).on(ATTACK, attack, 1).on(STUN, teleStun, 2);
    teleStun.on(KNOCKOUT, hitKo).on(ATTACK, attack, 1).on(STATE_DONE, stunned, 10);
    attack.addTransition<ConditionalMessageTransition>(
        &telegraph, &idle, [&view] { return view.isTelegraphing(); }, 0, STATE_DONE);
    stunned.on(KNOCKOUT, stunWin).on(TELEGRAPH, telegraph, 1).on(BossView::IDLE, stunIdle, 3);
    stunIdle.on(KNOCKOUT, stunWin).on(ATTACK, attack, 1).on(TELEGRAPH, idleTele, 2).on(STATE_DONE, idle, 10);
    for (State* falling : {&hitKo, &teleWin, &stunWin}) falling->on(STATE_DONE, knockout);
    knockout.addTransition<ConditionalTimeTransition>(
        view.hasReturnAnimation() ? &returnWait : &end, &start, [&view] { return view.isBeaten(); }, 0, 0.0);
    returnWait.on(BossView::RETURN, returnAnim);
    returnAnim.on(STATE_DONE, waitTillClose);
    waitTillClose.on(BossView::END, end);
    return machine;
}

}  // namespace game
