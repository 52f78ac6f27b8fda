#pragma once
#include "board/fsm/StateMachine.h"

namespace game {

class CustomerView;

// The state machine of a customer who drinks up to three glasses, with a waiting loop before each.
class CustomerViewFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(CustomerView&, std::string_view name);
};

// Adds states to a machine. Each plays an animation of the view when it is entered.
class AnimatedStates {
public:
    AnimatedStates(StateMachine& machine, CustomerView& view) : _machine(machine), _view(view) {}

    State& playing(std::string state, rt::Name animation,
                   StateMachine::Role = StateMachine::Role::Other) const;
    State& resting(std::string state, rt::Name animation,
                   StateMachine::Role = StateMachine::Role::Other) const;
    State& walkingOut(std::string state, rt::Name animation) const;  // after the animation, the view leaves

private:
    StateMachine& _machine;
    CustomerView& _view;
};

}  // namespace game
