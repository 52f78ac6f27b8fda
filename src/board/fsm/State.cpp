#include "board/fsm/State.h"

#include "board/fsm/StateMachine.h"

#include <algorithm>

namespace game {
namespace {

template <class T> T& insertByPriority(std::vector<std::unique_ptr<T>>& list, std::unique_ptr<T> entry) {
    const auto place = std::ranges::upper_bound(list, entry->getPriority(), {}, &T::getPriority);
    return **list.insert(place, std::move(entry));
}

}  // namespace

Transition& State::add(std::unique_ptr<Transition> transition) {
    return insertByPriority(_transitions, std::move(transition));
}

StateBehavior& State::add(std::unique_ptr<StateBehavior> behavior) {
    behavior->setOwner(*this);
    StateBehavior& added = insertByPriority(_components, std::move(behavior));
    _subMachines.clear();
    for (const auto& component : _components)
        if (const StateMachine* machine = component->drivenMachine()) _subMachines.push_back(machine);
    return added;
}

State& State::on(rt::Name message, State& next, int priority) {
    addTransition<MessageTransition>(&next, priority, message);
    return *this;
}

State& State::after(double seconds, State& next, int priority) {
    addTransition<TimeTransition>(&next, priority, seconds);
    return *this;
}

State& State::does(std::function<void()> onEnter) {
    addComponent<ExecuteFunction>(std::move(onEnter));
    return *this;
}

State& State::doesOnExit(std::function<void()> onExit) {
    addComponent<ExecuteFunctionOnExit>(std::move(onExit));
    return *this;
}

State& State::runs(StateMachine& subMachine) {
    addComponent<DriveFSM>(subMachine, 0);
    addComponent<ForwardMessages>(subMachine, 1);
    return *this;
}

void State::onEnter() {
    for (const auto& transition : _transitions) transition->onEnter();
    for (const auto& component : _components) component->onEnter();
}

void State::update(double seconds) {
    for (const auto& transition : _transitions) transition->update(seconds);
    for (const auto& component : _components) component->update(seconds);
}

void State::onExit() {
    for (const auto& transition : _transitions) transition->onExit();
    for (const auto& component : _components) component->onExit();
}

void State::handleMessage(rt::Name message) {
    for (const auto& transition : _transitions) transition->handleMessage(message);
    for (const auto& component : _components) component->handleMessage(message);
}

const Transition* State::getFirstReadyTransition() const {
    for (const auto& transition : _transitions)
        if (transition->isReady()) return transition.get();
    return nullptr;
}

bool State::isReady() const {
    return getFirstReadyTransition() || std::ranges::any_of(_subMachines, &StateMachine::isReady);
}

std::string State::name() const {
    std::string name = _name;
    for (const StateMachine* machine : _subMachines) name += ": " + machine->getCurrentState();
    return name;
}

}  // namespace game
