#include "ui/cast/customers/PathCustomerView.h"

#include "services/Singleton.h"
#include "services/sound/Sounds.h"
#include "ui/cast/customers/CustomerViewFSMBuilder.h"
#include "ui/cast/customers/SpeechBubble.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

using namespace SkeletonAnimationName;

constexpr float GENERATOR_SCALE = 0.5f;

}  // namespace

std::unique_ptr<StateMachine> PathCustomerView::buildMachine() {
    return PathCustomerViewFSMBuilder::buildFSM(*this, armatureName());
}

void PathCustomerView::activate() {
    _topViewTweenDelay = baseWalkSeconds() / 2;
    CustomerView::activate();
}

void PathCustomerView::bringGlass(rt::Container& layer) {
    _glass = Singleton::skeletonAnimationManager().createArmature(_baseGoal.getTargetGlassArmatureName());
    if (!_glass) return;

    _glass->setName("pathGenerator");
    _glass->setScale(GENERATOR_SCALE);
    _glass->setPosition(_place.stop.x + SIZE.width + _glass->width() / 2, _place.stop.y);
    _glass->gotoAndPlay(ANIMATION_PATH_IDLE_LOOP);
    layer.addChild(_glass);
    on(*_glass, rt::COMPLETE, [this] {
        if (!isComplete()) _glass->gotoAndPlay(ANIMATION_PATH_IDLE_LOOP);
    });
}

void PathCustomerView::customerEnterComplete() {
    CustomerView::customerEnterComplete();
    tell(ENTER);
    _bubble->setVisible(false);
}

rt::Point PathCustomerView::getObjectiveGlobalPoint(const GameObjectDef* piece) const {
    const bool isGem = piece && piece->type == "path_gems";
    return isGem && _glass && _glass->stage() ? _glass->globalBounds().center()
                                              : CustomerView::getObjectiveGlobalPoint(piece);
}

void PathCustomerView::fillGlass() {
    const rt::Name state = _baseGoal.isComplete() ? ANIMATION_PATH_WIN : ANIMATION_PATH_COLLECT;
    if (_glass && _glass->lastStateName() != state) _glass->gotoAndPlay(state);
}

void PathCustomerView::react(rt::Name trigger) {
    if (isComplete() && trigger == REACT_DRINK)
        tell(WIN);
    else
        CustomerView::react(trigger);
}

void PathCustomerView::animateObjectCollected(const GameObjectDef* piece) {
    // The gems only move the character along the path; the goal is to reach the end of the path.
    const bool isFuel = piece && piece->type == _baseGoal.data.path_movement.asName();
    isFuel ? fillGlass() : countLanding();
    if (_baseGoal.isComplete()) complete();
    playSound(Sounds::SOUND_PIECE_LANDING_01);
}

void PathCustomerView::complete() {
    CustomerView::complete();
    send(CLEARED);
}

std::unique_ptr<StateMachine> PathCustomerViewFSMBuilder::buildFSM(CustomerView& view,
                                                                   std::string_view name) {
    using CustomerMessage::NERVOUS;
    using FSMMessage::STATE_DONE;
    constexpr rt::Name WIN = PathCustomerView::WIN;

    auto machine = std::make_unique<StateMachine>(std::string(name) + " simplified customer view fsm");
    const AnimatedStates add(*machine, view);
    State& walk = add.playing("walk", CUSTOMER_WALK, StateMachine::Role::Start);
    State& enter = add.playing("enter", CUSTOMER_ENTER);
    State& idle = add.resting("idle", PATH_CUST_IDLE);
    State& idleToIdle2 = add.playing("idle_idle2", PATH_CUST_IDLE_IDLE_2);
    State& idle2 = add.playing("idle_2", PATH_CUST_IDLE_2);
    State& idle2ToIdle = add.playing("idle2_idle", PATH_CUST_IDLE_2_IDLE);
    State& idleWin = add.playing("idle_win", PATH_CUST_IDLE_WIN);
    State& idleNervous = add.playing("idle_nervous", PATH_CUST_IDLE_NERVOUS);
    State& nervous = add.resting("nervous", PATH_CUST_NERVOUS);
    State& nervousWin = add.playing("nervous_win", PATH_CUST_NERVOUS_WIN);
    State& nervousLose = add.playing("nervous_lose", PATH_CUST_NERVOUS_LOSE);
    State& win = add.walkingOut("win", PATH_CUST_WIN);
    State& lose = add.resting("lose", PATH_CUST_LOSE);
    State& loseIdle = add.playing("lose_idle", PATH_CUST_LOSE_IDLE);

    walk.on(PathCustomerView::ENTER, enter);
    enter.on(STATE_DONE, idle);
    idle.on(WIN, idleWin).on(NERVOUS, idleNervous, 2).on(STATE_DONE, idleToIdle2, 3);
    idleToIdle2.on(WIN, idleWin).on(NERVOUS, idleNervous, 1).on(STATE_DONE, idle2, 10);
    idle2.on(WIN, idleWin).on(NERVOUS, idleNervous, 2).on(STATE_DONE, idle2ToIdle, 3);
    idle2ToIdle.on(WIN, idleWin).on(NERVOUS, idleNervous, 1).on(STATE_DONE, idle, 10);
    idleWin.on(STATE_DONE, win);
    idleNervous.on(STATE_DONE, nervous);
    nervous.on(WIN, nervousWin).on(CustomerMessage::LOSE, nervousLose, 1);
    nervousWin.on(STATE_DONE, win);
    nervousLose.on(STATE_DONE, lose);
    lose.on(CustomerMessage::IDLE, loseIdle);
    loseIdle.on(STATE_DONE, idle);
    return machine;
}

}  // namespace game
