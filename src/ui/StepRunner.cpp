#include "ui/StepRunner.h"

#include "data/Log.h"
#include "ui/popups/FLPopUpManager.h"

#include <algorithm>

namespace game {

namespace {
constexpr rt::Logger LOG = rt::getLogger("StepRunner");
}

void StepRunner::continueAfter(std::string_view stepName) {
    const auto found = std::ranges::find(_steps, stepName, &Step::name);
    goTo(std::size_t(found - _steps.begin()) + 1);
}

void StepRunner::stop() {
    _step.end();
    _current.reset();
}

std::string_view StepRunner::currentStep() const {
    return _current ? std::string_view(_steps[*_current].name) : "";
}

void StepRunner::goTo(std::size_t index) {
    if (index == _current) return;
    const rt::Ref<StepRunner> whole(this);  // keeps the runner alive if a step drops it
    stop();
    if (index >= _steps.size()) return _ended ? _ended() : void();

    _current = index;
    _secondsInStep = 0;
    _step.everyFrame([this](double seconds) { watchStep(seconds); });
    watchStep(0);
    const Done done = _step.guarded([this, index] { goTo(index + 1); });
    try {
        _steps[index].run(done);
    } catch (const std::exception& error) {
        rt::reportUncaught(error);
        done();
    }
}

void StepRunner::watchStep(double seconds) {
    const Step& step = _steps[*_current];
    if (FLPopUpManager::getCurrentPopUp()) return _lock.cancel();
    if (step.input == Input::Locked && !_lock.active()) _lock = _step.lockInput();

    _secondsInStep += seconds;
    if (step.timeLimit == NO_TIME_LIMIT || _secondsInStep < step.timeLimit) return;
    LOG.warn("The step \"%s\" of the flow \"%s\" was silent for %g seconds and is passed over",
             step.name.c_str(), _flowName.c_str(), step.timeLimit);
    goTo(*_current + 1);
}

}  // namespace game
