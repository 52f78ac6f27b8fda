#include "ui/cast/customers/CustomerViewFSMBuilder.h"

#include "ui/cast/customers/CustomerView.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

using namespace SkeletonAnimationName;
using namespace FSMMessage;
using Role = StateMachine::Role;
namespace heard = CustomerMessage;

struct LoopParams {
    rt::Name main, happy, mainToNervous, mainToDrink, nervous, nervousToLose, nervousToDrink, lose,
        loseToMain, drink;
};

constexpr LoopParams SOBER_PARAMS{
    .main = CUSTOMER_SOBER_LOOP,
    .happy = CUSTOMER_HAPPY_SOBER,
    .mainToNervous = CUSTOMER_SOBER_TO_NERVOUS_SOBER,
    .mainToDrink = CUSTOMER_SOBER_TO_DRINK1,
    .nervous = CUSTOMER_NERVOUS_SOBER_LOOP,
    .nervousToLose = CUSTOMER_NERVOUS_SOBER_TO_LOSE_SOBER,
    .nervousToDrink = CUSTOMER_NERVOUS_SOBER_TO_DRINK1,
    .lose = CUSTOMER_LOSE_SOBER,
    .loseToMain = CUSTOMER_LOSE_SOBER_TO_SOBER,
    .drink = CUSTOMER_DRINK1,
};
constexpr LoopParams DIZZY1_PARAMS{
    .main = CUSTOMER_DIZZY1_LOOP,
    .happy = CUSTOMER_HAPPY_DIZZY1,
    .mainToNervous = CUSTOMER_DIZZY1_TO_NERVOUS_DIZZY,
    .mainToDrink = CUSTOMER_DIZZY1_TO_DRINK2,
    .nervous = CUSTOMER_NERVOUS_DIZZY_LOOP,
    .nervousToLose = CUSTOMER_NERVOUS_DIZZY_TO_LOSE_DIZZY,
    .nervousToDrink = CUSTOMER_NERVOUS_DIZZY_TO_DRINK2,
    .lose = CUSTOMER_LOSE_DIZZY,
    .loseToMain = CUSTOMER_LOSE_DIZZY_TO_DIZZY1,
    .drink = CUSTOMER_DRINK2,
};
constexpr LoopParams DIZZY2_PARAMS{
    .main = CUSTOMER_DIZZY2_LOOP,
    .happy = CUSTOMER_HAPPY_DIZZY2,
    .mainToNervous = CUSTOMER_DIZZY2_TO_NERVOUS_DIZZY,
    .mainToDrink = CUSTOMER_DIZZY2_TO_DRINK3,
    .nervous = CUSTOMER_NERVOUS_DIZZY_LOOP,
    .nervousToLose = CUSTOMER_NERVOUS_DIZZY_TO_LOSE_DIZZY,
    .nervousToDrink = CUSTOMER_NERVOUS_DIZZY_TO_DRINK3,
    .lose = CUSTOMER_LOSE_DIZZY,
    .loseToMain = CUSTOMER_LOSE_DIZZY_TO_DIZZY2,
    .drink = CUSTOMER_DRINK3,
};

StateMachine& buildMainLoopFSM(CustomerView& view, const std::string& name, const LoopParams& params,
                               StateMachine& parent) {
    StateMachine& loop = parent.addSubMachine(name + "_loop_fsm");
    const AnimatedStates add(loop, view);
    State& main = add.resting("main_loop", params.main, Role::Start).does([&view] { view.takeFreshGlass(); });
    State& happy = add.playing("happy", params.happy);
    State& mainToNervous = add.playing("main_to_nervous", params.mainToNervous);
    State& mainToDrink = add.playing("main_to_drink", params.mainToDrink);
    State& nervous = add.resting("nervous", params.nervous);
    State& nervousToLose = add.playing("nervous_to_lose", params.nervousToLose);
    State& lose = add.resting("lose", params.lose);
    State& loseToMain = add.playing("lose_to_main", params.loseToMain);
    State& nervousToDrink = add.playing("nervous_to_drink", params.nervousToDrink);
    State& drink = add.playing("drink", params.drink).doesOnExit([&view] { view.takeFreshGlass(); });
    State& end = loop.addState("end");

    main.on(heard::DRINK, mainToDrink).on(heard::NERVOUS, mainToNervous, 1).on(heard::HAPPY, happy, 2);
    happy.on(heard::DRINK, drink).on(STATE_DONE, main, 1);
    mainToNervous.on(heard::DRINK, nervousToDrink).on(STATE_DONE, nervous, 1);
    mainToDrink.on(STATE_DONE, drink);
    nervous.on(heard::DRINK, nervousToDrink).on(heard::LOSE, nervousToLose, 1);
    nervousToLose.on(heard::DRINK, nervousToDrink).on(STATE_DONE, lose, 1);
    lose.on(heard::DRINK, mainToDrink).on(heard::IDLE, loseToMain, 1);
    loseToMain.on(heard::DRINK, mainToDrink).on(STATE_DONE, main, 1);
    nervousToDrink.on(STATE_DONE, drink);
    drink.on(STATE_DONE, end);
    end.addComponent<ConditionalSendFSMMessage>(
        parent, [&view] { return view.isComplete(); }, FSM_EXIT, FSM_DONE);
    return loop;
}

void setupMainLoopState(State& state, StateMachine& loop, State& next, State& exit) {
    state.runs(loop).on(FSM_DONE, next).on(FSM_EXIT, exit);
}

}  // namespace

State& AnimatedStates::playing(std::string state, rt::Name animation, Role role) const {
    return _machine.addState(std::move(state), role).does([&view = _view, animation] {
        view.playAnimation(animation);
    });
}

State& AnimatedStates::resting(std::string state, rt::Name animation, Role role) const {
    return playing(std::move(state), animation, role).does([&view = _view] { view.catchUp(); });
}

State& AnimatedStates::walkingOut(std::string state, rt::Name animation) const {
    State& end = _machine.addState("end").does([&view = _view] { view.leave(); });
    return playing(std::move(state), animation)
        .does([&view = _view] { view.sortToBack(); })
        .on(STATE_DONE, end);
}

std::unique_ptr<StateMachine> CustomerViewFSMBuilder::buildFSM(CustomerView& view, std::string_view name) {
    auto machine = std::make_unique<StateMachine>(std::string(name) + " customer view fsm");
    const AnimatedStates add(*machine, view);
    State& walk = add.playing("walk", CUSTOMER_WALK, Role::Start);
    State& enter = add.playing("enter", CUSTOMER_ENTER);
    State& sober = machine->addState("sober_loop");
    State& toDizzy1 = add.playing("dizzy1_trans", CUSTOMER_DRINK1_TO_DIZZY1);
    State& dizzy1 = machine->addState("dizzy1_loop");
    State& toDizzy2 = add.playing("dizzy2_trans", CUSTOMER_DRINK2_TO_DIZZY2);
    State& dizzy2 = machine->addState("dizzy2_loop");
    State& walkOut = add.walkingOut("walkOut", CUSTOMER_EXIT);

    walk.on(STATE_DONE, enter);
    enter.on(STATE_DONE, sober);
    setupMainLoopState(sober, buildMainLoopFSM(view, "sober", SOBER_PARAMS, *machine), toDizzy1, walkOut);
    setupMainLoopState(dizzy1, buildMainLoopFSM(view, "dizzy1", DIZZY1_PARAMS, *machine), toDizzy2, walkOut);
    setupMainLoopState(dizzy2, buildMainLoopFSM(view, "dizzy2", DIZZY2_PARAMS, *machine), walkOut, walkOut);

    const auto isComplete = [&view] { return view.isComplete(); };
    toDizzy1.addTransition<ConditionalMessageTransition>(&walkOut, &dizzy2, isComplete, 0, heard::DRINK);
    toDizzy1.on(STATE_DONE, dizzy1, 10);
    toDizzy2.on(heard::DRINK, walkOut).on(STATE_DONE, dizzy2, 10);
    return machine;
}

}  // namespace game
