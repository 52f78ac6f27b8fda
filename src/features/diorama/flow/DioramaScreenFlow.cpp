#include "features/diorama/flow/DioramaScreenFlow.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "ui/StepRunner.h"
#include "ui/phone/PhoneSheet.h"
#include "ui/popups/FLPopUpManager.h"

#include <algorithm>

namespace game {

using namespace NotificationType;

constexpr double LOOK_SECONDS = 0.25;

void IDioramaFlowState::report(std::string_view stepName) {
    _waiting.end();
    bus().send(_report, stepName);
}

bool IDioramaFlowState::anyPopup() {
    return FLPopUpManager::queueLength() > 0 || FLPopUpManager::getCurrentPopUp();
}

// Checks the condition every frame, because some conditions change without a message: none is sent when the
// popup queue is cleared, for example.
void IDioramaFlowState::waitWhile(bool (*condition)(), rt::Action then) {
    if (!condition()) return then();
    _waiting.everyFrame([this, condition, then = std::move(then)](double) mutable {
        if (condition()) return;
        const rt::Action once = std::move(then);
        _waiting.end();
        once();
    });
}

void IDioramaFlowState::releaseHub() {
    bus().send(MAIN_SCREEN_TOUCHABLE, true);
    bus().send(SCREEN_UNBLOCK);
}

void DioramaScreenFlow::build() {
    _runner = rt::make<StepRunner>("arrival", guarded([this] { end(); }));
    for (std::size_t i = 0; i < _states.size(); ++i) {
        _runner->add({.name = std::string(_states[i]->name()),
                      .run = guarded([this, i](const StepRunner::Done&) { run(*_states[i]); }),
                      .input = _states[i]->locksInput() ? StepRunner::Input::Locked : StepRunner::Input::Free,
                      .timeLimit = _states[i]->hasTimeLimit() ? StepRunner::USUAL_TIME_LIMIT
                                                              : StepRunner::NO_TIME_LIMIT});
    }
    on(bus(), _report, [this](std::string_view stepName) {
        if (!stepName.empty()) _runner->continueAfter(stepName);
    });
}

std::string_view DioramaScreenFlow::currentState() const {
    return _runner->currentStep();
}

void DioramaScreenFlow::onEnable() {
    if (_states.empty()) return;
    _starting.end();
    // If the player leaves the page before the start, the whole flow runs when they come back.
    _starting.on(bus(), START_SCROLLING_SCREEN, [this] { onDisable(); });
    const bool urgent = std::ranges::any_of(_states, [](const auto& state) { return state->comesFirst(); });
    _starting.after(FLOW_DELAY, [this, lock = urgent ? lockInput() : rt::Handle()]() mutable {
        lock.cancel();
        start();
    });
}

// Waits while the phone shows a dialog, which would otherwise cover the popups of the flow.
void DioramaScreenFlow::start() {
    if (PhoneSheet::isAsking()) return void(_starting.after(LOOK_SECONDS, [this] { start(); }));
    bus().send(MAIN_SCREEN_TOUCHABLE, false);
    bus().send(SCREEN_BLOCK);
    _runner->start();
}

void DioramaScreenFlow::run(IDioramaFlowState& state) {
    for (const auto& each : _states) each->dispose();
    state.execute();
}

void DioramaScreenFlow::end() {
    for (const auto& each : _states) each->dispose();
    bus().send(MAIN_SCREEN_TOUCHABLE, true);
    bus().send(SCREEN_UNBLOCK);
    bus().send(END_SCROLLING_SCREEN);
    bus().send(DIORAMA_SCREEN_FLOW_ENDED);
}

}  // namespace game
