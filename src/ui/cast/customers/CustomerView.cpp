#include "ui/cast/customers/CustomerView.h"

#include "board/objectives/orders/Customer.h"
#include "runtime/clock/Tween.h"
#include "runtime/touch/Touch.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/sound/Sounds.h"
#include "ui/cast/customers/CustomerViewFSMBuilder.h"
#include "ui/cast/customers/SpeechBubble.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

namespace names = SkeletonAnimationName;
namespace ease = rt::ease;

constexpr double WALK_SECONDS_OF_SLOT[] = {0.4, 0.75, 1.0};
constexpr int DRINK_AT_PERCENT[] = {0, 30, 60, 100};
constexpr rt::Name HIDDEN_TOP_ARMATURES[] = {"quillon_front"};
constexpr rt::Point BUBBLE_OFFSET{15, 20};
constexpr rt::Point ORDER_PICTURE_OFFSET{-22, -24};  // where pieces land when there is no glass
constexpr rt::Point WAITING_OFFSET{0, 20};
constexpr rt::Color HOUSE_JUICE = 0xff9722;    // for customers who ordered no fruit
constexpr float UNFILLED_ORDER_PULSE = 1.18f;  // a larger pulse would hide the customer's sad face
constexpr double NEXT_GLASS_DELAY = 0.7;
constexpr float SCREEN_WIDTH = 640;
constexpr rt::Name LATE_VOICE = "hm_vo_quillon_nervous";
constexpr double LATE_VOICE_SECONDS = 5;
constexpr std::string_view LOOP_TAG = "[LOOPED]";

constexpr std::pair<rt::Name, rt::Name> MESSAGE_OF_REACTION[] = {
    {CustomerView::REACT_DRINK, CustomerMessage::DRINK}, {REACT_FAILED_LEVEL, CustomerMessage::LOSE},
    {REACT_KEEP_PLAYING, CustomerMessage::IDLE},         {REACT_RAINBOW, CustomerMessage::HAPPY},
    {REACT_NERVOUS, CustomerMessage::NERVOUS},
};

constexpr std::pair<double, rt::Name> FILL_LEVELS[] = {
    {1, names::ANIMATION_GLASS_100},
    {0.75, names::ANIMATION_GLASS_75},
    {0.5, names::ANIMATION_GLASS_50},
    {0.25, names::ANIMATION_GLASS_25},
};

rt::Name fillLevelOf(double ratio) {
    for (const auto& [least, level] : FILL_LEVELS)
        if (ratio >= least) return level;
    return names::ANIMATION_GLASS_IDLE;
}

}  // namespace

CustomerView::CustomerView(const LevelRequirementDef& goal, int number, rt::Name armature, rt::Name className)
    : ObjectiveView(className, armature), _baseGoal(goal), _orderNum(number) {
    setName("customer_" + std::to_string(number));
    setVisible(false);
    setTouchable(false);
}

CustomerView::~CustomerView() = default;

rt::Rect CustomerView::boundsUnder(const rt::Matrix& matrix) const {
    return matrix.apply(rt::Rect{-SIZE.width / 2, -SIZE.height, SIZE.width, SIZE.height});
}

std::unique_ptr<StateMachine> CustomerView::buildMachine() {
    return CustomerViewFSMBuilder::buildFSM(*this, armatureName());
}

void CustomerView::playAnimation(rt::Name state, double fadeInTime) {
    ObjectiveView::playAnimation(state, fadeInTime);
    if (_topArmature) _topArmature->gotoAndPlay(state, {.fadeIn = fadeInTime});
}

void CustomerView::sortToBack() {
    if (parent()) parent()->setChildIndex(*this, 0);
}

void CustomerView::playSound(rt::Name sound) {
    SoundNotification::play(sound);
}

// ---- arrival ----

double CustomerView::baseWalkSeconds() const {
    return WALK_SECONDS_OF_SLOT[_place.slot];
}

void CustomerView::activate() {
    _positionPoint = _place.stop + ORDER_PICTURE_OFFSET;

    createArmature();
    armature()->setPaintColor(HOUSE_JUICE);
    if (const rt::Bone* counter = armature()->getBone("counter")) armature()->setPivot(counter->origin());
    on(*armature(), rt::ANIMATION_FRAME_EVENT, [this](const rt::Name& label) { handleFrameEvent(label); });

    const double seconds = baseWalkSeconds() / GameConfig::CUSTOMER_ENTER_SPEED;
    sortToBack();
    setPosition(_place.enter.x, _place.stop.y);
    _walking.tween(seconds).x(_place.stop.x).ease(ease::SineOut).then([this] { customerEnterComplete(); });
    createFrontPart(seconds);
    _place.topLayer.with([this](rt::Container& layer) { bringGlass(layer); });

    setVisible(true);
    setTouchable(true);
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began) handleTouch();
    });
    startMachine(buildMachine());
}

// A front part whose files are missing is left out. Its substitute would be a whole character, standing
// in front of the counter.
void CustomerView::createFrontPart(double walkSeconds) {
    SkeletonAnimationManager& skeletons = Singleton::skeletonAnimationManager();
    const rt::Name name = names::frontOf(armatureName());
    const ArmatureVO* record = skeletons.getArmature(name);
    if (record && !record->isSubstitute) _topArmature = skeletons.createArmature(name);
    if (!_topArmature) return;

    _topArmature->setPosition(position());
    _topArmature->setVisible(std::ranges::count(HIDDEN_TOP_ARMATURES, name) == 0);
    _place.frontLayer.with([this](rt::Container& layer) { layer.addChildAt(_topArmature, 0); });
    _walking.tween(*_topArmature, walkSeconds - _topViewTweenDelay)
        .x(_place.stop.x)
        .delay(_topViewTweenDelay)
        .ease(ease::SineOut);
    if (rt::Bone* cup = _topArmature->getBone("cup_position")) cup->setVisible(false);
}

void CustomerView::bringGlass(rt::Container& layer) {
    const rt::Bone* cup = _topArmature ? _topArmature->getBone("cup_position") : nullptr;
    if (!cup || _baseGoal.getTargetGlassArmatureName().empty()) return;
    _glass = Singleton::skeletonAnimationManager().createArmature(names::ALL_GLASSES);
    if (!_glass) return;

    _positionPoint = _place.stop + cup->origin();
    _glass->setName("customerGlass" + std::to_string(_place.slot));
    _glass->setPosition(_positionPoint.x - SCREEN_WIDTH, _positionPoint.y);
    _glass->setTouchable(false);
    fillGlass();
    armature()->setPaintColor(_glass->paintColor());
    layer.addChildAt(_glass, 0);
    tween(*_glass, 0.75).x(_positionPoint.x).ease(ease::SineOut);
    fadeIn(*_glass, 0);
}

void CustomerView::customerEnterComplete() {
    const auto picture = _glass ? SpeechBubble::Picture::BesideGlass : SpeechBubble::Picture::Large;
    _bubble = rt::make<SpeechBubble>(_baseGoal,
                                     SpeechBubble::Options{.customerNumber = _orderNum, .picture = picture});
    _bubble->setPosition(_place.stop + BUBBLE_OFFSET);
    _bubble->appear();
    _place.topLayer.with([this](rt::Container& layer) { layer.addChild(_bubble); });

    _arrived = true;
    tell(FSMMessage::STATE_DONE);
    send(POINTS_AT_ORDER);
}

// ---- being served ----

rt::Point CustomerView::getObjectiveGlobalPoint(const GameObjectDef*) const {
    return parent() ? parent()->localToGlobal(_positionPoint) : _positionPoint;
}

rt::Point CustomerView::getWaitingGlobalPoint() const {
    const rt::Point spot = _place.stop + WAITING_OFFSET;
    return parent() ? parent()->localToGlobal(spot) : spot;
}

int CustomerView::collectedAtStage(int stage) const {
    return (_baseGoal.value * DRINK_AT_PERCENT[stage] + 99) / 100;
}

void CustomerView::animateObjectCollected(const GameObjectDef*) {
    bus().send(Sounds::SOUND_NOTIFICATION,
               {.soundName = Sounds::SOUND_PIECE_LANDING_01.text(), .soundInterruptable = true});
    countLanding();
    if (_baseGoal.isComplete()) return complete();
    if (!reachesNextStage()) return;
    playSound(Sounds::SOUND_CUSTOMER_DRINKS_01);
    react(REACT_DRINK);
}

void CustomerView::countLanding() {
    ++_baseGoal.current;
    fillGlass();
    if (_bubble) _bubble->reduceQuantity();
}

void CustomerView::takeBack(int collected) {
    if (std::exchange(_baseGoal.current, collected) == collected) return;
    fillGlass();
    if (_bubble) _bubble->setQuantity(_baseGoal.left());
}

bool CustomerView::reachesNextStage() {
    if (_orderIsOnItsWay) return false;
    if (_dizzyState >= DIZZY_2 || collected() < collectedAtStage(_dizzyState + 1)) return false;
    ++_dizzyState;
    return true;
}

void CustomerView::complete() {
    if (!isComplete()) scheduleForceQuit();
    _dizzyState = COMPLETE;
    react(REACT_DRINK);
    catchUp();
}

// ---- the glass ----

// A full glass stays full until the customer has taken it, whatever else lands in it.
void CustomerView::fillGlass() {
    const int empty = collectedAtStage(_glassStage);
    const int full = collectedAtStage(_glassStage + 1);
    showGlassFilledTo(full > empty ? double(collected() - empty) / (full - empty) : collected() >= full);
}

void CustomerView::showGlassFilledTo(double ratio) {
    if (!_glass) return;
    const std::string prefix = std::string(_baseGoal.getTargetGlassArmatureName()) + "_";
    const rt::Name state = rt::Name::of(prefix + fillLevelOf(ratio).text());
    if (state != _glass->lastStateName()) _glass->gotoAndPlay(state, {.fadeIn = 0});
}

void CustomerView::takeFreshGlass() {
    _glassStage = std::min<int>(_dizzyState, DIZZY_2);
    fillGlass();
}

void CustomerView::takeGlassAway() {
    if (!isComplete()) {
        if (_glass) slideBackIn(*_glass, _positionPoint.x);
        if (_bubble) slideBackIn(*_bubble, _place.stop.x + BUBBLE_OFFSET.x);
        return;
    }
    if (_glass) _glass->setVisible(false);
    if (_bubble && _bubble->visible()) _bubble->unappear(guarded([this] { discard(_bubble); }));
}

void CustomerView::slideBackIn(rt::DisplayObject& part, float homeX) {
    rt::stopTweens(part, rt::Property::X);
    part.setX(homeX - _place.stop.x + _place.enter.x);
    _glassAway = tween(part, 0.5).x(homeX).delay(NEXT_GLASS_DELAY).ease(ease::CubicOut);
    fadeIn(part, NEXT_GLASS_DELAY);
}

// In a wide window, the place from which a part slides in is visible, so the part also fades in.
void CustomerView::fadeIn(rt::DisplayObject& part, double delay) {
    part.setAlpha(0);
    tween(part, 0.12).alpha(1).delay(delay);
}

// ---- reactions ----

void CustomerView::react(rt::Name trigger) {
    remember(trigger);
    for (const auto& [reaction, message] : MESSAGE_OF_REACTION)
        if (reaction == trigger) tell(message);
    noteMood(trigger);
}

void CustomerView::noteMood(rt::Name trigger) {
    if (trigger != REACT_KEEP_PLAYING && trigger != REACT_FAILED_LEVEL) return;
    _disappointed = trigger == REACT_FAILED_LEVEL;
    if (_bubble && !isComplete()) _disappointed ? _bubble->pulse(UNFILLED_ORDER_PULSE) : _bubble->stopPulse();
    if (_disappointed) catchUp();
}

// Sends every message that may be due. The current state ignores those for which it has no transition.
void CustomerView::catchUp() {
    if (isComplete()) tell(completionMessage());
    if (isComplete() || !_disappointed) return tell(CustomerMessage::IDLE);
    tell(CustomerMessage::NERVOUS);
    tell(CustomerMessage::LOSE);
}

void CustomerView::handleTouch() {
    send(POINTS_AT_ORDER);
    if (++_tapCounter <= TAPS_TO_RESPOND) return;
    _tapCounter = 0;
    react(REACT_RAINBOW);
}

void CustomerView::handleFrameEvent(rt::Name label) {
    if (label == "remove_glass" || label == "remove")
        takeGlassAway();
    else if (label == "add_glass")
        takeFreshGlass();
    else
        handleSound(label);
}

// A label with the loop tag plays its sound only in the first round of the loop.
void CustomerView::handleSound(rt::Name label) {
    const std::string_view text = label;
    const std::string_view sound = text.substr(0, text.find(LOOP_TAG));
    const bool looped = sound.size() < text.size();
    if (looped && sound == _lastLooped) return;
    _lastLooped = looped ? sound : "";

    if (label != LATE_VOICE) return playSound(rt::Name::of(sound));
    if (std::exchange(_voicePending, true)) return;
    after(LATE_VOICE_SECONDS, [this] {
        _voicePending = false;
        playSound(LATE_VOICE);
    });
}

// ---- departure ----

void CustomerView::leaveDisappointed() {
    if (!isActive()) return leave();
    if (isComplete()) return;
    stopMachine();
    _walking.end();
    setTouchable(false);
    playAnimation(names::CUSTOMER_LOSE_EXIT);
}

void CustomerView::leave() {
    removeParts();
    ObjectiveView::leave();
}

void CustomerView::removeParts() {
    discard(_bubble);
    discard(_topArmature);
    discard(_glass);
}

}  // namespace game
