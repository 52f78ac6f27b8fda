#include "support/Hand.h"

#include "board/session/Board.h"

namespace test {

Hand& Hand::take(rt::Name type) {
    putBack();
    _booster = game::AbstractBooster::create(type, _board, *this);
    _holding = true;
    _booster->start();
    _board.advanceTime();
    return *this;
}

Hand& Hand::tap(int x, int y) {
    if (_holding) _booster->onTap({x, y});
    _board.advanceTime();
    return *this;
}

Hand& Hand::putBack() {
    _stepsLeft = 0;
    if (std::exchange(_holding, false)) _booster->dispose();
    return *this;
}

Hand& Hand::step() {
    if (_stepsLeft > 0) --_stepsLeft ? _booster->playBurst() : _booster->onEffectComplete();
    return *this;
}

void Hand::play() {
    _stepsLeft = 2;
    if (_effects == Effects::AtOnce) step().step();
}

void Hand::onComplete() {
    ++used;
    putBack();
}

void Hand::onCancel() {
    ++cancelled;
    putBack();
}

}  // namespace test
