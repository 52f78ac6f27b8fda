#include "board/objectives/orders/Customer.h"

#include "board/session/Board.h"

namespace game {

LevelRequirementDef& Customer::goal() const {
    return _board->goals[std::size_t(_number - 1)];
}

void Customer::activate(int slot) {
    _state = State::ACTIVE;
    _slot = slot;
    _movesToComplete = 0;
    _board->bus().send(&BoardListener::onCustomerActivated, *this);
}

void Customer::countMove() {
    if (active()) ++_movesToComplete;
}

void Customer::complete() {
    if (std::exchange(_state, State::COMPLETED) == State::COMPLETED) return;
    _board->bus().send(&BoardListener::onCustomerCompleted, _movesToComplete, goal());
}

void Customer::goBackTo(const Progress& before) {
    if (_state == State::COMPLETED) return;
    goal().current = before.collected;
    _movesToComplete = before.movesToComplete;
}

void Customer::react(rt::Name trigger) const {
    _board->bus().send(&BoardListener::onCustomerReaction, *this, trigger);
}

}  // namespace game
