#include "ui/cast/boss/BossView.h"

#include "board/session/Board.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/sound/SoundIds.h"
#include "services/texts/TextManager.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/cast/boss/BossBattleUIElement.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

constexpr rt::Name RETURN_ARMATURES[] = {SkeletonAnimationName::BOSS_OSTRICH};
constexpr double SLIDE_SECONDS = 0.5, SLIDE_BACK_AT = 1.01, TRAIL_SECONDS = 0.8, TRAIL_DELAY = 0.8;
constexpr float OFF_STAGE = 1.6f;  // in widths of the stage
constexpr float METER_ABOVE_COUNTER = 6;
constexpr rt::Point TEMPER_PLACE{140, -185};

}  // namespace

void BossView::build() {
    ObjectiveView::build();
    setName("boss");
    setTouchable(false);
    createArmature({{ATTACK, SCREEN_SHAKE_EVENT}});
    on(*armature(), rt::ANIMATION_FRAME_EVENT, [this](rt::Name label) { handleFrameEvent(label); });
    on(bus(), NotificationType::BOSS_SUPPRESS_CALLOUT, [this] { suppressCallout = true; });
    on(bus(), NotificationType::TUTORIAL_COMPLETE, [this] { suppressCallout = false; });
    addTemper();
    everyFrame([this](double) {
        catchUp();
        showTemper(isTelegraphing());
    });
    startMachine(BossViewFSMBuilder::buildFSM(*this, armatureName()));
    _manager->setView(this);
}

void BossView::addUI(rt::Container& layer) {
    _meter = rt::make<BossBattleUIElement>(_manager->goalOfRound(_manager->knockouts()).value);
    _meter->setName("bossMeter");
    _meter->setY(y() - METER_ABOVE_COUNTER);
    layer.addChildAt(_meter, 0);
    _meter->init(_manager->rounds());
    _meter->moveMeter(_manager->userControlledTiles(), BossBattleUIElement::Motion::AtOnce);
}

// The boss leaves, but his meter stays until the level ends and this object is destroyed.
void BossView::leave() {
    if (_manager) std::exchange(_manager, nullptr)->setView(nullptr);
    showParticles();
    if (armature()) ObjectiveView::leave();
}

void BossView::dismiss() {
    _manager = nullptr;
    discard(_meter);
    leave();
}

void BossView::ending() {
    if (_manager) _manager->setView(nullptr);
    showParticles();
    discard(_meter);
    ObjectiveView::ending();
}

// ---- fights ----

void BossView::triggerMessage(rt::Name message) {
    if (message == ATTACK || message == KNOCKOUT) _cue = message;
    if (message == KNOCKOUT) showCallout({"callout_ko", 0.8, 0.8});
    tell(message);
}

// The state machine ignores a message that comes at the wrong moment. This repeats it, so the boss keeps up
// with the rules.
void BossView::catchUp() {
    if (!_cue.empty()) tell(_cue);
    if (_cue == ATTACK || isTelegraphing())
        tell(TELEGRAPH);
    else if (currentState() == "telegraph")
        tell(STUN);
}

// Adds a thundercloud beside the boss's head. The cloud is visible while an attack is announced.
void BossView::addTemper() {
    _temper = &addChild(centredImage("boss_temper", TEMPER_PLACE));
    _temper->setName("bossTemper");
    _temper->setVisible(false);
}

void BossView::showTemper(bool shown) {
    if (shown == _temper->visible()) return;
    _temper->setVisible(shown);
    rt::stopTweens(*_temper);
    if (!shown) return;
    _temper->setScale(0);
    _temper->setRotation(-0.08f);
    tween(*_temper, 0.3).scale(1.1f).ease(rt::ease::BackOut);
    tween(*_temper, 0.2).rotation(0.08f).endless().yoyo();
}

void BossView::handleFrameEvent(rt::Name label) {
    if (label != SCREEN_SHAKE_EVENT) return playSound(label);
    if (_manager) _manager->attack();
    playSound(SoundIds::SOUND_BOSS_STUNNED_SCREEN_SHAKE);
}

void BossView::showAttack() {
    bus().send(NotificationType::GAME_MODE_BOSS_ATTACK);
}

bool BossView::hasReturnAnimation() const {
    return std::ranges::count(RETURN_ARMATURES, armatureName()) > 0;
}

void BossView::onViewCleared() {
    if (_manager) _manager->onViewCleared();
}

// ---- the meter and the callouts ----

void BossView::showTiles(int playerCount) {
    if (_meter) _meter->moveMeter(playerCount);
}

rt::Point BossView::getObjectiveGlobalPoint(const GameObjectDef*) const {
    return _meter ? _meter->goalImage().globalBounds().center() : localToGlobal({});
}

void BossView::showCallout(BossCallout::Content content, double delay) {
    if (isBeaten() || suppressCallout || Singleton::sessionFlags().aiManyMode) return;
    after(delay + 2 * content.seconds(), [] { bus().send(NotificationType::GAME_MODE_BOSS_START); });
    after(delay, [this, content = std::move(content)] {
        if (!isBeaten()) rt::make<BossCallout>(content)->displayPopUp();
    });
}

void BossView::showOpening() {
    showCallout({"callout_ready", 0.5, 0.8});
    showCallout({"callout_fight", 0.5, 0.8}, 1.3);
}

void BossView::showGo(double delay) {
    showCallout({"boss_turn_callout", 0.6, 0.4, {}, std::string(Singleton::textManager().getText("boss_go"))},
                delay);
}

// ---- between the rounds ----

void BossView::animateBoardReset() {
    if (isBeaten()) return;
    const float away = OFF_STAGE * rt::runtime().stage().size().width;
    _boardView.with([this](GameView& view) { _boardHomeX = view.x(); });
    slideBoard(0, away);
    _hiddenParticles = GameView::particleField();
    GameView::particleField().setVisible(false);

    after(SLIDE_SECONDS, [this] {
        showAwardedMoves();
        _manager->resetRoundState();
    });
    after(SLIDE_BACK_AT, [this, away] {
        slideBoard(-away, 0);
        announceRound();
    });
    after(SLIDE_BACK_AT + SLIDE_SECONDS, [this] {
        showParticles();
        _manager->allowTouchInput();
        bus().send(ROUND_START);
    });
}

// Shows the particles that animateBoardReset has hidden. Also needed if the level ends meanwhile, because the
// next level uses the same particle field.
void BossView::showParticles() {
    std::exchange(_hiddenParticles, nullptr).with([](rt::DisplayObject& field) { field.setVisible(true); });
}

void BossView::slideBoard(float from, float to) {
    _boardView.with([&](GameView& view) {
        view.setX(_boardHomeX + from);
        tween(view, SLIDE_SECONDS).x(_boardHomeX + to).ease(rt::ease::Linear);
    });
}

void BossView::showAwardedMoves() {
    const int moves = _manager->goalOfRound(_manager->knockouts() - 1).data.moves_to_award.asInt();
    if (moves <= 0) return;
    std::vector<std::string> digits{"callout_moves_" + std::to_string(moves % 10)};
    if (moves >= 10) digits.push_back("callout_moves_" + std::to_string(moves / 10 % 10));
    showCallout({"moves_number", 0.8, 0.8, std::move(digits)});
    after(addExtraMovesEffect(TRAIL_DELAY) + TRAIL_DELAY, [this] {
        _boardView.with(
            [](GameView& view) { bus().send(BoardEventType::MOVE, view.board().matchManager().moveLeft()); });
    });
}

// The effect has its own particle field, because the board's field is off the stage. Returns how many seconds
// the effect flies.
double BossView::addExtraMovesEffect(double delay) {
    const GameView* view = _boardView.get();
    if (!view || !_meter || !_meter->parent()) return 0;
    auto& field = _meter->parent()->add<ParticleField>();
    field.setTouchable(false);
    field.run(ParticleField::BOARD);
    const rt::Point start = field.globalToLocal(rt::Rect::of(rt::runtime().stage().size()).center());
    const rt::Point end = field.globalToLocal(view->localToGlobal(view->movesCounterPosition()));

    auto& spark = field.add<rt::Container>();
    spark.setPosition(start);
    tween(spark, TRAIL_SECONDS)
        .delay(delay)
        .along(rt::Path::through({start, *getWayPoint(end), end}))
        .ease(rt::ease::CubicIn)
        .onStart([field = rt::Weak(field), spark = rt::Weak(spark)] {
            Singleton::particleEffects().trail(*field.get(), *spark.get(),
                                               {"trail_green", "trail_green_big"});
        })
        .then(removalOf(spark));
    after(delay + TRAIL_SECONDS + 1, removalOf(field));
    return TRAIL_SECONDS;
}

void BossView::announceRound() {
    const int round = _manager->knockouts() + 1, rounds = _manager->rounds();
    tell(ENTER);
    if (_meter)
        _meter->resetForKO(_manager->goalOfRound(round - 1).value, _manager->userControlledTiles(), round,
                           rounds);
    showCallout({round == rounds ? "callout_final_round" : "round_number",
                 0.8,
                 0.8,
                 {"callout_round_" + std::to_string(round)}},
                0.4);
    showGo(2);
}

}  // namespace game
