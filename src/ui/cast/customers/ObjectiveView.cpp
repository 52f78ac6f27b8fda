#include "ui/cast/customers/ObjectiveView.h"

#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/device/CrashUploader.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr std::size_t REACTIONS_REMEMBERED = 5;
constexpr double FORCE_QUIT_SECONDS = 15;

}  // namespace

std::array<rt::Point, 4> ObjectiveView::getTweenPath(float distance, rt::Point start, rt::Point end) {
    const auto swingingAt = [&](float share, float swing) {
        const rt::Point straight = rt::lerp(start, end, share);
        const float sideways = swing * float(rt::runtime().random().between(-distance, distance));
        return rt::Point{std::trunc(straight.x + sideways), std::trunc(straight.y)};
    };
    return {start, swingingAt(0.25f, 0.5f), swingingAt(0.75f, 0.25f), end};
}

void ObjectiveView::createArmature(std::initializer_list<rt::Armature::StateLabel> neededLabels) {
    _armature = Singleton::skeletonAnimationManager().createArmatureOrStandIn(_armatureName, neededLabels);
    addChildAt(_armature, 0);
    on(*_armature, rt::COMPLETE, [this] { animationComplete(); });
}

void ObjectiveView::startMachine(std::unique_ptr<StateMachine> machine) {
    _fsm = std::move(machine);
    _fsm->start();
    everyFrame([this](double seconds) { _fsm->onFrame(seconds); });
}

void ObjectiveView::stopMachine() {
    if (_fsm) _fsm->stop();
}

void ObjectiveView::tell(rt::Name message) {
    if (_fsm) _fsm->handleMessage(message);
}

void ObjectiveView::playAnimation(rt::Name state, double fadeInTime) {
    if (_armature) _armature->gotoAndPlay(state, {.fadeIn = fadeInTime});
}

void ObjectiveView::animationComplete() {
    tell(FSMMessage::STATE_DONE);
    _forceQuit.end();
}

void ObjectiveView::remember(rt::Name trigger) {
    _stateHistory.push_front({trigger, currentState()});
    if (_stateHistory.size() > REACTIONS_REMEMBERED) _stateHistory.pop_back();
}

void ObjectiveView::scheduleForceQuit() {
    _forceQuit.after(FORCE_QUIT_SECONDS, [this, state = currentState()] { forceQuit(state); });
}

void ObjectiveView::forceQuit(const std::string& state) {
    std::string report = std::string(_armatureName) + ": Force close the " + _className.text() +
                         "FSM tried to complete at " + state + "\n[ ";
    for (const Reaction& reaction : _stateHistory)
        report += reaction.state + " -> " + reaction.trigger.text() + ", ";
    Singleton::crashUploader().uploadErrorCustomText(report + " ]");
    leave();
}

void ObjectiveView::leave() {
    const rt::Ref<ObjectiveView> keptForListeners(this);
    stopMachine();
    dispose();
    _armature = nullptr;
    send(GONE);
}

}  // namespace game
