#pragma once
#include "board/fsm/StateBehavior.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

// A state has transitions and behaviours. Both lists are sorted by priority, then by the order of adding.
// Every call reaches the transitions before the behaviours. So a behaviour may send a message on entry: the
// transitions already wait for it.
class State {
public:
    explicit State(std::string name = {}) : _name(std::move(name)) {}

    template <class T, class... Arguments> T& addTransition(Arguments&&... arguments) {
        return static_cast<T&>(add(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }
    template <class T, class... Arguments> T& addComponent(Arguments&&... arguments) {
        return static_cast<T&>(add(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }

    // The common cases, to be chained: `walk.does([this] { play("walk"); }).on(ARRIVED, idle);`
    State& on(rt::Name message, State& next, int priority = 0);
    State& after(double seconds, State& next, int priority = 0);
    State& does(std::function<void()> onEnter);
    State& doesOnExit(std::function<void()> onExit);
    State& runs(StateMachine& subMachine);  // drives the sub-machine and forwards every message to it

    void onEnter();
    void update(double seconds);
    void onExit();
    void handleMessage(rt::Name);

    const Transition* getFirstReadyTransition() const;
    bool isReady() const;      // a transition can fire, here or in a sub-machine
    std::string name() const;  // with the states of its sub-machines: "reduce: merge"

private:
    Transition& add(std::unique_ptr<Transition>);
    StateBehavior& add(std::unique_ptr<StateBehavior>);

    std::string _name;
    std::vector<std::unique_ptr<Transition>> _transitions;
    std::vector<std::unique_ptr<StateBehavior>> _components;
    std::vector<const StateMachine*> _subMachines;
};

}  // namespace game
