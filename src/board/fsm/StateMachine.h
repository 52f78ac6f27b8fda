// A state machine driven by messages and ticks. It runs the moves of the board and the characters above it.
//
// `handleMessage` never switches state: it only readies transitions of the current state, and the message is
// lost if no transition waits for it. The switch comes with the next tick, and a tick makes at most one. That
// is why any message may be sent at any time, even from inside the machine's own tick. Only `interrupt`
// switches at once.
//
// The machine has no clock: its owner ticks it with `onFrame` or `advanceTime`. A sub-machine is ticked by
// the state that runs it, and sends messages to its parent.
#pragma once
#include "board/fsm/State.h"

#include <deque>
#include <string>
#include <vector>

namespace game {

class StateMachine {
public:
    enum class Role { Other, Start };

    explicit StateMachine(std::string name = {}) : _name(std::move(name)) {}
    StateMachine(const StateMachine&) = delete;

    State& addState(std::string name, Role = Role::Other);
    StateMachine& addSubMachine(std::string name);  // lives as long as this machine
    void addInterrupt(rt::Name message, State& target);

    void start();
    void stop() { _running = false; }
    void resume() { _running = true; }
    void reset();  // enters the start state, without onExit for the current one

    void onFrame(double seconds);  // a tick, unless stopped
    void advanceTime(double seconds);
    void fireTransition(const Transition&);
    void interrupt(rt::Name message);  // switches at once, whatever the transitions say
    void handleMessage(rt::Name);

    const std::string& name() const { return _name; }
    bool running() const { return _running; }
    bool isReady() const { return _current && _current->isReady(); }  // the next tick fires a transition
    bool isInStartState() const { return _current == _start; }
    std::string getCurrentState() const { return _current ? _current->name() : "null"; }

private:
    void switchTo(State&);

    std::string _name;
    std::deque<State> _states;
    std::vector<std::unique_ptr<StateMachine>> _subMachines;
    std::vector<std::pair<rt::Name, State*>> _interrupts;
    State* _start = nullptr;
    State* _current = nullptr;
    bool _running = false;
};

}  // namespace game
