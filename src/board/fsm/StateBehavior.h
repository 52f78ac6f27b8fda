#pragma once
#include "board/fsm/Transition.h"

#include <functional>
#include <string>

namespace game {

class StateMachine;

// Something that a state does when it is entered, advanced, messaged or left.
class StateBehavior : public IStateComponent {
public:
    explicit StateBehavior(int priority = 0) : IStateComponent(priority) {}

    void setOwner(State& owner) { _owner = &owner; }
    virtual const StateMachine* drivenMachine() const { return nullptr; }

protected:
    void tellOwner(rt::Name message);

private:
    State* _owner = nullptr;
};

class ExecuteFunction : public StateBehavior {
public:
    explicit ExecuteFunction(std::function<void()> function, int priority = 0)
        : StateBehavior(priority), _function(std::move(function)) {}

    void onEnter() override { _function(); }

private:
    std::function<void()> _function;
};

class ExecuteFunctionOnExit : public StateBehavior {
public:
    explicit ExecuteFunctionOnExit(std::function<void()> function, int priority = 0)
        : StateBehavior(priority), _function(std::move(function)) {}

    void onExit() override { _function(); }

private:
    std::function<void()> _function;
};

// Sends its message on entry.
class SendFSMMessage : public StateBehavior {
public:
    SendFSMMessage(StateMachine& target, rt::Name message, int priority = 0)
        : StateBehavior(priority), _target(target), _message(message) {}

    void onEnter() override;

private:
    StateMachine& _target;
    rt::Name _message;
};

class ConditionalSendFSMMessage : public StateBehavior {
public:
    ConditionalSendFSMMessage(StateMachine& target, Transition::Condition, rt::Name ifTrue, rt::Name ifFalse,
                              int priority = 0);

    void onEnter() override;

private:
    StateMachine& _target;
    Transition::Condition _condition;
    rt::Name _ifTrue;
    rt::Name _ifFalse;
};

// For work that ends later: pass cbFn as its callback. The owning state gets the message even if the machine
// has left that state.
class SendMessageOnCB : public StateBehavior {
public:
    explicit SendMessageOnCB(rt::Name message, int priority = 0)
        : StateBehavior(priority), _message(message) {}

    void cbFn() { tellOwner(_message); }

private:
    rt::Name _message;
};

// Restarts a sub-machine on entry and gives it every tick of the state.
class DriveFSM : public StateBehavior {
public:
    explicit DriveFSM(StateMachine& target, int priority = 0) : StateBehavior(priority), _target(target) {}

    void onEnter() override;
    void update(double seconds) override;
    const StateMachine* drivenMachine() const override { return &_target; }
    std::string getTargetsCurrentState() const;

private:
    StateMachine& _target;
};

class ForwardMessages : public StateBehavior {
public:
    explicit ForwardMessages(StateMachine& target, int priority = 0)
        : StateBehavior(priority), _target(target) {}

    void handleMessage(rt::Name) override;

private:
    StateMachine& _target;
};

}  // namespace game
