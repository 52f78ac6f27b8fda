#include "board/fsm/StateBehavior.h"

#include "board/fsm/StateMachine.h"

namespace game {

void StateBehavior::tellOwner(rt::Name message) {
    if (_owner) _owner->handleMessage(message);
}

void SendFSMMessage::onEnter() {
    _target.handleMessage(_message);
}

ConditionalSendFSMMessage::ConditionalSendFSMMessage(StateMachine& target, Transition::Condition condition,
                                                     rt::Name ifTrue, rt::Name ifFalse, int priority)
    : StateBehavior(priority), _target(target), _condition(std::move(condition)), _ifTrue(ifTrue),
      _ifFalse(ifFalse) {}

void ConditionalSendFSMMessage::onEnter() {
    _target.handleMessage(_condition() ? _ifTrue : _ifFalse);
}

void DriveFSM::onEnter() {
    _target.reset();
}

void DriveFSM::update(double seconds) {
    _target.advanceTime(seconds);
}

std::string DriveFSM::getTargetsCurrentState() const {
    return _target.getCurrentState();
}

void ForwardMessages::handleMessage(rt::Name message) {
    _target.handleMessage(message);
}

}  // namespace game
