#include "ui/cast/runner/KRZDView.h"

#include "board/session/Board.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/EffectTools.h"
#include "ui/cast/customers/SpeechBubble.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

namespace names = SkeletonAnimationName;

constexpr rt::Name LANDING_EVENT = "reset";
constexpr double WATCHDOG_SECONDS = 3;
constexpr rt::Name TIMED_ANIMATIONS[] = {names::KRZD_ENTER_CHASE, names::KRZD_HIDE,
                                         names::KRZD_RUN_IN_WITHOUT_PIMBLE, names::KRZD_RUN_IN_WITH_PIMBLE,
                                         names::KRZD_ENTER};
// How the sign shakes when one, two or three moves are left before the runner escapes.
constexpr rt::Name SHAKES[] = {"shake_03_loop", "shake_02_loop", "shake_01_loop"};

}  // namespace

KRZDView::KRZDView(rt::Name armatureName, Board& board, KRZDManager& manager,
                   rt::Weak<rt::Container> hidingLayer)
    : ObjectiveView("KRZDView", armatureName), _board(board), _manager(&manager),
      _hidingLayer(std::move(hidingLayer)) {
    for (const LevelRequirementDef& goal : board.goals) _totalGoals += goal.value;
}

KRZDView::~KRZDView() = default;

void KRZDView::build() {
    ObjectiveView::build();
    setName("runner");
    setTouchable(false);
    createArmature({{names::KRZD_RUN_IN_WITH_PIMBLE, LANDING_EVENT},
                    {names::KRZD_RUN_IN_WITHOUT_PIMBLE, LANDING_EVENT}});
    armature()->gotoAndStop(names::KRZD_HIDE);
    on(*armature(), rt::ANIMATION_FRAME_EVENT, [this](rt::Name label) { handleFrameEvent(label); });
    on(*armature(), rt::COMPLETE, [this] {
        stopListening();
        _watchdog.end();
    });
    once(bus(), NotificationType::START_GAME_SLIDER_END, [this] { tell(RUN_WITHOUT); });
    everyFrame([this](double) { catchUp(); });
    startMachine(KRZDViewFSMBuilder::buildFSM(*this, armatureName()));
    _hidingLayer.with([](rt::Container& layer) { layer.setVisible(false); });
    _manager->setView(this);
}

void KRZDView::addParts(rt::Container& topLayer) {
    SkeletonAnimationManager& skeletons = Singleton::skeletonAnimationManager();
    _front = skeletons.createArmature(names::frontOf(armatureName()));
    if (_front) {
        _front->setPosition(position());
        _front->setTouchable(false);
        _front->gotoAndStop(names::KRZD_HIDE);
        topLayer.addChildAt(_front, 0);
    }

    const LevelRequirementDef& goal = _board.goals.front();
    _glass = skeletons.createArmature(goal.getTargetGlassArmatureName());
    if (!_glass) return;
    _glass->setName("runnerSign");
    _glass->setPosition(position());
    _glass->setTouchable(false);
    _glass->gotoAndPlay(names::KRZD_IDLE);
    topLayer.addChild(_glass);

    rt::Bone* place = _glass->getBone("text_position");
    if (!place) return;
    place->setVisible(false);
    _bubble = rt::make<SpeechBubble>(goal, SpeechBubble::Options{.customerNumber = 0});
    _bubble->setPosition(position() + place->origin());
    topLayer.addChild(_bubble);
    _bubble->appear();
    _bubble->setQuantity(_totalGoals);
}

// The runner leaves, but the sign stays until the level ends and this object is destroyed.
void KRZDView::leave() {
    stopListening();
    setBucketTelegraph(0);
    _hidingLayer.with([](rt::Container& layer) { layer.setVisible(true); });
    if (_manager) _manager->allowTouchInput();
    if (_manager) std::exchange(_manager, nullptr)->setView(nullptr);
    discard(_front);
    if (armature()) ObjectiveView::leave();
}

void KRZDView::dismiss() {
    _manager = nullptr;
    discard(_glass);
    discard(_bubble);
    leave();
}

void KRZDView::ending() {
    if (_manager) _manager->setView(nullptr);
    discard(_front);
    discard(_glass);
    discard(_bubble);
    ObjectiveView::ending();
}

// ---- escapes and chases ----

void KRZDView::playAnimation(rt::Name state, double fadeInTime) {
    rt::Playback playback{.fadeIn = fadeInTime};
    if (std::ranges::count(TIMED_ANIMATIONS, state))
        playback.duration = BootstrapConfig::getFeaturesConfig()->krzdAnimationDuration;
    for (rt::Armature* part : {armature(), _front.get()})
        if (part) part->gotoAndPlay(state, playback);
}

void KRZDView::triggerMessage(rt::Name message) {
    const bool leavesTheBoard = message == CHASE1_START || message == RUN_WITH;
    if (leavesTheBoard && !std::exchange(_onTheBoard, false)) return;  // the runner has already left
    if (leavesTheBoard || message == WIN) _cue = message;
    tell(message);
}

void KRZDView::takeCue() {
    if (_cue != WIN) _cue = {};
}

// The state machine ignores a message that comes at the wrong moment, so this repeats the cue in every frame.
// If the level is lost before the machine accepts a chase or an escape, that animation is left out. If
// the player continues, the runner then runs straight back onto the board.
void KRZDView::catchUp() {
    if (_cue.empty()) return;
    tell(_cue);
    if (_cue == WIN || !currentState().ends_with("lose")) return;
    takeCue();
    setEnterAnimReady();
}

bool KRZDView::setEnterBoardReady(bool ready) {
    _boardReady = ready;
    return rendezvous();
}

void KRZDView::setEnterAnimReady(bool ready) {
    _animationReady = ready;
    rendezvous();
}

// The runner enters the board as soon as both his animation and the board are ready.
bool KRZDView::rendezvous() {
    if (!_animationReady || !_boardReady) return false;
    _animationReady = _boardReady = false;
    tell(RUN_ON_BOARD);
    return true;
}

void KRZDView::handleFrameEvent(rt::Name label) {
    if (!_manager || _board.matchManager().complete()) return;
    if (label != LANDING_EVENT) return playSound(label);
    _onTheBoard = _holdsInput = true;
    _manager->onRunnerLanded();
}

void KRZDView::showReveal() {
    _hidingLayer.with([](rt::Container& layer) { layer.setVisible(true); });
    setBucketTelegraph(0);
    bus().send(SKIDDER_REVEAL);
}

void KRZDView::allowInput() {
    if (std::exchange(_holdsInput, false) && _manager) _manager->allowTouchInput();
}

void KRZDView::setBucketTelegraph(int moveCount) {
    if (!_glass) return;
    if (moveCount < 1 || moveCount > std::ssize(SHAKES)) return _glass->gotoAndStop(names::KRZD_IDLE);
    _glass->gotoAndPlay(SHAKES[moveCount - 1]);
}

// ---- a catch ----

rt::Point KRZDView::getObjectiveGlobalPoint(const GameObjectDef*) const {
    return _bubble && _bubble->parent() ? _bubble->parent()->localToGlobal(_bubble->position())
                                        : localToGlobal({});
}

void KRZDView::animateObjectCollected(const GameObjectDef*) {
    if (!_manager) return;
    playSound(SoundIds::SOUND_PIECE_LANDING_01);
    ++_currentGoals;
    if (_bubble) _bubble->setQuantity(std::max(_totalGoals - _currentGoals, 0));
    setBucketTelegraph(0);
    if (BootstrapConfig::getFeaturesConfig()->enable_krzd_view_timeout) armWatchdog();

    if (!_manager->isBeaten()) return triggerMessage(CHASE1_START);
    triggerMessage(WIN);
    _board.matchManager().setObjectiveViewCleared();
}

void KRZDView::armWatchdog() {
    listenTo(_board.bus());
    _watchdog.end();
    _watchdog.after(WATCHDOG_SECONDS, [this, state = currentState()] { forceQuit(state); });
}

void KRZDView::onMatch(const MatchCombo&) {
    armWatchdog();
}

}  // namespace game
