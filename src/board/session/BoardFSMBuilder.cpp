#include "board/session/BoardFSMBuilder.h"

#include "board/session/GameController.h"

namespace game {
namespace {

using namespace BoardMessage;
using namespace FSMMessage;

constexpr auto START = StateMachine::Role::Start;

// The priority of transitions on FSM_ANIMS_DONE, which is sent after every pass. If the step has also sent
// FSM_MERGE_FAIL or the like, because it had nothing to do, that transition wins: its priority is 0.
constexpr int OTHERWISE = 10;

// Each time the state is entered, the path's character takes one step. With no step left, sends FSM_DONE
// after a walk, and STATE_DONE if the character has not moved.
class ChasePath : public StateBehavior {
public:
    explicit ChasePath(std::function<bool()> takeStep) : _takeStep(std::move(takeStep)) {}

    void onEnter() override {
        const bool stepped = _takeStep();
        if (!stepped) tellOwner(_walking ? FSM_DONE : STATE_DONE);
        _walking = stepped;
    }

private:
    std::function<bool()> _takeStep;
    bool _walking = false;
};

}  // namespace

std::unique_ptr<StateMachine> BoardFSMBuilder::buildFSM(Board& board) {
    auto machine = std::make_unique<StateMachine>("board fsm");
    State& start = machine->addState("start", START);
    State& checkSwap = machine->addState("checkSwap");
    State& doSwap = machine->addState("doSwap");
    State& doSwapBack = machine->addState("doSwapBack");
    State& magBush = machine->addState("magBush");
    State& incMoves = machine->addState("incMoves");
    State& comboExplode = machine->addState("comboExplode");
    State& reduce = machine->addState("reduce");
    State& postFX = machine->addState("postFX");
    State& reduceFinal = machine->addState("reduceFinal");
    State& chase = machine->addState("chase");
    State& end = machine->addState("end");
    StateMachine& reduceRun = buildReduce(board, *machine);

    start.does([&board] { board.becomeIdle(); }).doesOnExit([&board] { board.startMove(); });
    start.on(FSM_TRY_SWAP, checkSwap).on(FSM_NEED_MERGE, reduceFinal);
    checkSwap.addComponent<ConditionalSendFSMMessage>(
        *machine, [&board] { return board.canSwap(); }, FSM_SWAP_OK, FSM_SWAP_FAIL);
    checkSwap.on(FSM_SWAP_FAIL, doSwapBack).on(FSM_SWAP_OK, doSwap);
    doSwap.does([&board] { board.doSwap(); }).on(STATE_DONE, incMoves).on(FSM_MAG_BUSH, magBush);
    doSwap.on(FSM_ANIMS_DONE, end, OTHERWISE);  // only if a listener has thrown an exception
    doSwapBack.does([&board] { board.fsmSwapBack(); }).on(FSM_ANIMS_DONE, end);
    magBush.on(FSM_ANIMS_DONE, incMoves);
    incMoves.does([&board] { board.incrementMoves(); }).on(FSM_ANIMS_DONE, comboExplode);
    comboExplode.does([&board] { board.tryCombo(); }).on(FSM_ANIMS_DONE, reduce).on(STATE_DONE, reduce);
    reduce.runs(reduceRun).on(FSM_DONE, postFX);
    postFX.runs(buildPostFX(board, *machine)).on(FSM_DONE, reduceFinal);
    reduceFinal.runs(reduceRun).on(FSM_DONE, chase);
    chase.runs(buildChase(board, *machine)).on(FSM_DONE, reduceFinal).on(STATE_DONE, end);
    end.does([&board] { board.finalizeMove(); }).on(FSM_ANIMS_DONE, start);
    return machine;
}

// Pieces fall, and new ones drop in, until nothing moves; then everything that matches explodes. This repeats
// until nothing explodes any more.
StateMachine& BoardFSMBuilder::buildReduce(Board& board, StateMachine& parent) {
    StateMachine& machine = parent.addSubMachine("reduce fsm");
    State& merge = machine.addState("merge", START);
    State& reduce = machine.addState("reduce");
    State& path = machine.addState("path");
    State& reduceComplete = machine.addState("reduceComplete");
    State& end = machine.addState("end");

    merge.addComponent<ConditionalSendFSMMessage>(
        machine, [&board] { return board.merge(); }, FSM_MERGE_OK, FSM_MERGE_FAIL);
    merge.on(FSM_MERGE_FAIL, reduce).on(FSM_ANIMS_DONE, merge, OTHERWISE);
    reduce.addComponent<ConditionalSendFSMMessage>(
        machine, [&board] { return board.reduce(); }, FSM_REDUCE_OK, FSM_REDUCE_FAIL);
    reduce.on(FSM_REDUCE_FAIL, path).on(FSM_ANIMS_DONE, merge, OTHERWISE);
    path.addComponent<ChasePath>([&board] { return board.chasePath(); });
    path.on(STATE_DONE, reduceComplete).on(FSM_DONE, merge).on(FSM_ANIMS_DONE, path, OTHERWISE);
    reduceComplete.does([&board] { board.fsmReduceComplete(); }).on(FSM_ANIMS_DONE, end);
    end.addComponent<SendFSMMessage>(parent, FSM_DONE);
    return machine;
}

StateMachine& BoardFSMBuilder::buildPostFX(Board& board, StateMachine& parent) {
    constexpr std::pair<const char*, rt::Name> EFFECTS[]{
        {"creeps", SpecialObjectManager::CREEP},
        {"colorChangers", SpecialObjectManager::COLOR_CHANGER},
        {"conveyors", SpecialObjectManager::CONVEYOR_BELT},
        {"spinners", SpecialObjectManager::OBJECT_SPINNER},
    };
    StateMachine& machine = parent.addSubMachine("post fx fsm");
    State* previous = nullptr;
    for (const auto& [name, manager] : EFFECTS) {
        State& effect = machine.addState(name, previous ? StateMachine::Role::Other : START);
        effect.does([&board, kind = manager] { board.controller().doPostMoveEffect(kind); });
        if (previous) previous->on(FSM_ANIMS_DONE, effect);
        previous = &effect;
    }
    State& components = machine.addState("components");
    State& end = machine.addState("end");
    previous->on(FSM_ANIMS_DONE, components);
    components.does([&board] { board.controller().runPostMoveFX(); }).on(FSM_ANIMS_DONE, end);
    end.addComponent<SendFSMMessage>(parent, FSM_DONE);
    return machine;
}

StateMachine& BoardFSMBuilder::buildChase(Board& board, StateMachine& parent) {
    StateMachine& machine = parent.addSubMachine("chase fsm");
    State& path = machine.addState("path", START);
    State& end = machine.addState("end");
    State& loop = machine.addState("loop");

    path.addComponent<ChasePath>([&board] { return board.chasePath(); });
    path.on(STATE_DONE, end).on(FSM_DONE, loop).on(FSM_ANIMS_DONE, path, OTHERWISE);
    end.addComponent<SendFSMMessage>(parent, STATE_DONE);
    loop.addComponent<SendFSMMessage>(parent, FSM_DONE);
    return machine;
}

}  // namespace game
