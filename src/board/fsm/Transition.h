#pragma once
#include "data/Name.h"

#include <functional>

namespace game {

class State;

namespace FSMMessage {
inline constexpr rt::Name STATE_DONE = "fsm_state_done";  // the work of the current state is finished
inline constexpr rt::Name FSM_DONE = "fsm_done";          // a sub-machine or a character's walk has ended
inline constexpr rt::Name FSM_EXIT = "fsm_exit";          // an order is complete, so its customer leaves
}  // namespace FSMMessage

// The common base of a state's transitions and behaviours. The lowest priority comes first.
class IStateComponent {
public:
    explicit IStateComponent(int priority) : _priority(priority) {}
    virtual ~IStateComponent() = default;

    virtual void onEnter() {}
    virtual void update(double /*seconds*/) {}
    virtual void onExit() {}
    virtual void handleMessage(rt::Name) {}

    int getPriority() const { return _priority; }

private:
    int _priority;
};

// A rule for when to leave a state, and where to.
class Transition : public IStateComponent {
public:
    using Condition = std::function<bool()>;

    Transition(State* nextState, int priority) : IStateComponent(priority), _nextState(nextState) {}

    bool isReady() const { return _ready; }
    State* fire() const { return _nextState; }

protected:
    State* _nextState;
    bool _ready = false;
};

class MessageTransition : public Transition {
public:
    MessageTransition(State* nextState, int priority, rt::Name message)
        : Transition(nextState, priority), _message(message) {}

    void onEnter() override { _ready = false; }
    void handleMessage(rt::Name message) override { _ready = _ready || message == _message; }

private:
    rt::Name _message;
};

// Evaluates its condition at every message, of any kind; the last result chooses the next state.
class ConditionalMessageTransition : public MessageTransition {
public:
    ConditionalMessageTransition(State* ifTrue, State* ifFalse, Condition, int priority, rt::Name message);

    void handleMessage(rt::Name) override;

private:
    State* _ifTrue;
    State* _ifFalse;
    Condition _condition;
};

class TimeTransition : public Transition {
public:
    TimeTransition(State* nextState, int priority, double seconds)
        : Transition(nextState, priority), _seconds(seconds) {}

    void onEnter() override;
    void update(double seconds) override;

private:
    double _seconds;
    double _count = 0;
};

// Evaluates its condition in the tick in which it fires.
class ConditionalTimeTransition : public TimeTransition {
public:
    ConditionalTimeTransition(State* ifTrue, State* ifFalse, Condition, int priority, double seconds);

    void update(double seconds) override;

private:
    State* _ifTrue;
    State* _ifFalse;
    Condition _condition;
};

}  // namespace game
