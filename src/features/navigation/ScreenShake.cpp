#include "features/navigation/ScreenShake.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {

void ScreenShake::add(double magnitude, double seconds) {
    if (magnitude <= 0 || seconds <= 0) return;
    if (_magnitude <= 0) _secondsLeft = 0;
    _magnitude += magnitude;
    _secondsLeft += seconds;
    _decay = _magnitude / _secondsLeft;

    _shaking.end();
    _shaking.everyFrame([this](double elapsed) { step(elapsed); });
}

void ScreenShake::step(double seconds) {
    const rt::Ref<rt::DisplayObject> target = _target.lock();
    if (!target || !target->stage()) return;
    if (_magnitude <= 0) {
        target->setPosition(0, 0);
        return _shaking.end();
    }

    const double reach = _magnitude * target->stage()->stageWidth();
    rt::Random& random = rt::runtime().random();
    target->setPosition({float(random.between(-reach, reach)), float(random.between(-reach, reach))});
    _magnitude = std::max(0.0, _magnitude - _decay * seconds);
    _secondsLeft -= seconds;
}

}  // namespace game
