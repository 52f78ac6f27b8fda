#include "board/fsm/StateMachine.h"

namespace game {

State& StateMachine::addState(std::string name, Role role) {
    State& state = _states.emplace_back(std::move(name));
    if (role == Role::Start) _start = &state;
    return state;
}

StateMachine& StateMachine::addSubMachine(std::string name) {
    return *_subMachines.emplace_back(std::make_unique<StateMachine>(std::move(name)));
}

void StateMachine::addInterrupt(rt::Name message, State& target) {
    std::erase_if(_interrupts, [message](const auto& interrupt) { return interrupt.first == message; });
    _interrupts.emplace_back(message, &target);
}

void StateMachine::start() {
    if (!_start) return;
    reset();
    resume();
}

void StateMachine::reset() {
    _current = _start;
    if (_current) _current->onEnter();
}

void StateMachine::onFrame(double seconds) {
    if (_running) advanceTime(seconds);
}

void StateMachine::advanceTime(double seconds) {
    if (!_current) return;
    _current->update(seconds);
    if (const Transition* transition = _current->getFirstReadyTransition()) fireTransition(*transition);
}

void StateMachine::fireTransition(const Transition& transition) {
    if (State* next = transition.fire()) switchTo(*next);
}

void StateMachine::interrupt(rt::Name message) {
    for (const auto& [name, target] : _interrupts)
        if (name == message) return switchTo(*target);
}

void StateMachine::handleMessage(rt::Name message) {
    if (_current) _current->handleMessage(message);
}

void StateMachine::switchTo(State& next) {
    if (_current) _current->onExit();
    _current = &next;
    next.onEnter();
}

}  // namespace game
