#include "board/fsm/Transition.h"

namespace game {

ConditionalMessageTransition::ConditionalMessageTransition(State* ifTrue, State* ifFalse, Condition condition,
                                                           int priority, rt::Name message)
    : MessageTransition(nullptr, priority, message), _ifTrue(ifTrue), _ifFalse(ifFalse),
      _condition(std::move(condition)) {}

void ConditionalMessageTransition::handleMessage(rt::Name message) {
    MessageTransition::handleMessage(message);
    _nextState = _condition() ? _ifTrue : _ifFalse;
}

void TimeTransition::onEnter() {
    _ready = false;
    _count = 0;
}

void TimeTransition::update(double seconds) {
    _count += seconds;
    if (_count >= _seconds) _ready = true;
}

ConditionalTimeTransition::ConditionalTimeTransition(State* ifTrue, State* ifFalse, Condition condition,
                                                     int priority, double seconds)
    : TimeTransition(nullptr, priority, seconds), _ifTrue(ifTrue), _ifFalse(ifFalse),
      _condition(std::move(condition)) {}

void ConditionalTimeTransition::update(double seconds) {
    TimeTransition::update(seconds);
    if (_ready) _nextState = _condition() ? _ifTrue : _ifFalse;
}

}  // namespace game
