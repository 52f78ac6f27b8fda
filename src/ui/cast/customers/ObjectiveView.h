#pragma once
#include "board/fsm/StateMachine.h"
#include "runtime/rig/Armature.h"

#include <deque>

namespace game {

struct GameObjectDef;

// A character above the board, to whom collected pieces fly. An armature shows the character, and a state
// machine chooses the animation.
class ObjectiveView : public rt::Container {
public:
    static constexpr rt::Message<> GONE{"objectiveViewGone"};  // sent by `leave`; the owner drops the view

    virtual rt::Point getObjectiveGlobalPoint(const GameObjectDef* /*piece*/) const { return {}; }
    static std::array<rt::Point, 4> getTweenPath(float distance, rt::Point start, rt::Point end);
    // A point on the way of collected pieces. If it is empty, they fly along the usual curve.
    virtual std::optional<rt::Point> getWayPoint(rt::Point /*end*/) const { return {}; }
    virtual void animateObjectCollected(const GameObjectDef* /*piece*/) {}

    // Pieces wait on the counter until the character has arrived and can collect them.
    virtual bool hasArrived() const { return true; }
    virtual bool canCollect() const { return true; }
    virtual rt::Point getWaitingGlobalPoint() const { return getObjectiveGlobalPoint(nullptr); }

    virtual void playAnimation(rt::Name state, double fadeInTime = rt::Playback::OWN);
    virtual void leave();  // removes the character at once, with all parts
    void forceQuit(const std::string& state);

    rt::Name armatureName() const { return _armatureName; }
    rt::Armature* armature() const { return _armature.get(); }
    std::string currentState() const { return _fsm ? _fsm->getCurrentState() : "null"; }

protected:
    ObjectiveView(rt::Name className, rt::Name armatureName)
        : _className(className), _armatureName(armatureName) {}

    void createArmature(std::initializer_list<rt::Armature::StateLabel> neededLabels = {});
    void startMachine(std::unique_ptr<StateMachine>);
    void stopMachine();
    void tell(rt::Name message);
    void remember(rt::Name trigger);  // for the error report of `forceQuit`
    void scheduleForceQuit();

private:
    struct Reaction {
        rt::Name trigger;
        std::string state;
    };

    void animationComplete();

    rt::Name _className, _armatureName;
    rt::Ref<rt::Armature> _armature;
    std::unique_ptr<StateMachine> _fsm;
    std::deque<Reaction> _stateHistory;  // newest first
    rt::Scope _forceQuit{*this};
};

// Removes a part that its owner has put into another layer, where it would outlive the owner.
template <class T> void discard(rt::Ref<T>& part) {
    if (part) std::exchange(part, nullptr)->dispose();
}

}  // namespace game
