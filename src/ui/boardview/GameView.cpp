#include "ui/boardview/GameView.h"

#include "board/session/GameController.h"
#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/clock/FrameClock.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/boardview/animation/PassPlayer.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/gesture/GestureManager.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("GameView");
constexpr float HINT_WIGGLE = 8.5f;
constexpr float SHOCK_PIXELS = 11, SHOCK_REACH = 2;  // SHOCK_REACH in cells
constexpr int UNHURRIED_PASSES = 2;
constexpr double GAIN_OF_PACE = 0.25, LARGEST_GAIN = 1.25, LARGEST_GAIN_IN_A_DANCE = 0.75;

}  // namespace

// The frame that blinks round a tapped piece, or flashes round the two pieces of a hint.
class PieceSelector : public rt::Container {
public:
    void showAt(rt::Point centre) {
        hide();
        rt::Image& frame = addChild(centredImage("piece_selector", centre));
        frame.setAlpha(0);
        rt::Timeline& blink = _blinking.timeline();
        blink.append(frame, 0.5).alpha(1);
        blink.append(frame, 0.5).alpha(0).ease(rt::ease::QuadIn);
        blink.wait(1).endless();
    }
    void flashRound(rt::Point first, rt::Point second) {
        hide();
        rt::Image& frame = addChild(centredImage("hint_frame", rt::lerp(first, second, 0.5f)));
        frame.setRotation((second - first).angle());
        frame.setAlpha(0);
        frame.setScale(1.15f);
        _blinking.tween(frame, 0.25).alpha(1).scale(1);
        _blinking.tween(frame, 0.35).delay(0.85).alpha(0).then(removalOf(frame));
    }
    void hide() {
        _blinking.end();
        removeChildren();
    }

private:
    rt::Scope _blinking{*this};
};

GameView::GameView(GameController& controller)
    : AbstractGameView(controller.board()), _controller(controller) {}

void GameView::build() {
    AbstractGameView::build();
    setName("board");
    _selector = &table().add<PieceSelector>();
    _selector->setName("selector");
    _hint = &table().add<PieceSelector>();
    _hint->setName("hint");
    _player = rt::make<PassPlayer>(*this);
    buildEffects();
    listenToTheFinger();
    on(Singleton::animationManager(), AnimationManager::COMPLETE, [this] { finishPass(); });
    on(rt::runtime().stage(), rt::VALIDATE, [this] { keepEffectsOverTheBoard(); });
    // This listener runs after the tweens, so a piece has arrived by the time its next animation begins.
    on(rt::runtime().stage(), rt::ENTER_FRAME, [this](double seconds) { advance(seconds); });
    listenTo(_controller.bus());
    _controller.setStage(this);
}

void GameView::buildEffects() {
    _effects = rt::make<rt::Container>();
    _effects->setTouchable(false);
    _underglow = &_effects->add<rt::Container>();
    _effects->addChild(particleField());
    _loose = &_effects->add<rt::Container>();
    addChild(_effects);
    Singleton::gameEffectManager().init(*this);
}

// The view stops listening when the controller ends, so isListening() tells whether the controller still
// exists.
void GameView::ending() {
    if (isListening() && board().context().stage == this) {
        Singleton::animationManager().reset();
        Singleton::gameConfig().ANIMATION_SPEED = 1;
        particleField().stop();
        _controller.setStage(nullptr);
    }
    _effects->removeFromParent();
    AbstractGameView::ending();
}

void GameView::clear() {
    AbstractGameView::clear();
    _selector->hide();
    _hint->hide();
}

ParticleField& GameView::particleField() {
    return Singleton::gameEffectManager().particleField();
}

void GameView::liftEffectsTo(rt::Container& layer) {
    layer.addChild(_effects);
    keepEffectsOverTheBoard();
}

void GameView::keepEffectsOverTheBoard() {
    const rt::Container* layer = _effects->parent();
    if (layer && layer != this) _effects->setMatrix(matrixTo(*layer));
}

void GameView::jolt(float pixels) {
    table().setY(pixels);
    tween(table(), 0.45).y(0).ease(rt::ease::elastic(rt::ease::Out, 1, 0.25f));
}

// The push spreads as fast as the blast breaks pieces, and fades within SHOCK_REACH cells beyond the blast.
void GameView::shockwave(rt::Point centre, float blastCells) {
    for (const auto& [id, sprite] : sprites()) {
        const rt::Point way = sprite->position() - centre;
        const float cells = way.length() / CELL;
        const float force = std::min(1.f, 1 - (cells - blastCells - 1) / SHOCK_REACH);
        if (sprite->boardLayer() != Layer::PIECES || cells < 1 || force <= 0) continue;
        sprite->recoil(way * (SHOCK_PIXELS * force / way.length()), EXPLODE_DELAY_DURATION * (cells - 1));
    }
}

rt::Point GameView::movesCounterPosition() const {
    const rt::DisplayObject* counter = _movesCounter.get();
    return counter ? counter->boundsIn(*this).center() : rt::Point{50, 50};
}

// ---- touches ----

void GameView::listenToTheFinger() {
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
    _gestures = rt::make<GestureManager>(*this);
    _gestures->addGestureRecognizer(rt::make<Match3SwipeGestureRecognizer>());
    _gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    on(*_gestures, GestureEvent::SWIPE, [this](const GestureEvent& swipe) { onSwipe(swipe); });
    on(*_gestures, GestureEvent::TAP,
       [this](const GestureEvent& tap) { _controller.tap(cellAtGlobal(tap.beginPoint)); });
}

// A piece that can be moved is flattened a little while the finger is on it.
void GameView::onTouch(const rt::Touch& touch) {
    if (touch.phase == rt::TouchPhase::Ended) releasePressed();
    if (touch.phase != rt::TouchPhase::Began || !board().interactable()) return;
    releasePressed();
    const GameObject* piece = board().getObject(cellAtGlobal(touch.global));
    if (!piece || !piece->interactable()) return;
    _pressed = spriteOf(piece->id());
    _pressed.with([](GameSprite& sprite) { sprite.setPressed(true); });
}

void GameView::releasePressed() {
    std::exchange(_pressed, nullptr).with([](GameSprite& sprite) { sprite.setPressed(false); });
}

void GameView::onSwipe(const GestureEvent& swipe) {
    releasePressed();
    if (!_controller.swipe(cellAtGlobal(swipe.beginPoint), swipe.swipeDirection)) return;
    advance(0);  // starts the move in this frame
}

// ---- the stage ----

void GameView::advance(double seconds) {
    if (!isListening() || board().context().stage != this) return;
    AnimationManager& animations = Singleton::animationManager();
    animations.advance(seconds);
    _controller.advanceTime(seconds);
    animations.advance(0);
    gatherPace(seconds);
}

// A rainbow that is swapped with a rocket turns a dozen fruits into rockets, which go off one by one. To keep
// this short, each pass runs faster than the one before. This speeds up the whole frame clock, so the limit
// is lower while characters dance after a win.
void GameView::gatherPace(double seconds) {
    if (!_shown || seconds == 0 || rt::runtime().clock().paused()) return;
    const double extra = std::clamp((_chainedPasses - UNHURRIED_PASSES) * GAIN_OF_PACE, 0.0,
                                    _celebrating ? LARGEST_GAIN_IN_A_DANCE : LARGEST_GAIN);
    if (extra == 0) return;
    rt::runtime().clock().advance(extra * seconds);
    Singleton::animationManager().hurry(extra * seconds);
}

void GameView::showBoard(const Board&) {
    _shown.reset();
    _chainedPasses = 0;
    _celebrating = false;
    _underglow->removeChildren();
    _loose->removeChildren();
    Singleton::animationManager().reset();
    Singleton::gameConfig().ANIMATION_SPEED = 1;
    Singleton::gameEffectManager().resetParticles();
    init();
    for (const auto& [id, sprite] : sprites()) sprite->enterPlay();
}

void GameView::onPlayFanfare() {
    _celebrating = true;
    Singleton::gameConfig().ANIMATION_SPEED = GameConfig::END_GAME_SPEED_SCALE;
}

void GameView::show(std::span<const Happening> happenings, PassShown shown) {
    if (std::exchange(_shown, shown)) {  // the board has stopped waiting for the previous pass
        Singleton::animationManager().reset();
        LOG.warn("a pass was overtaken by the next");
    }
    _hint->hide();
    _chainedPasses = board().explodeQueue.empty() ? 0 : _chainedPasses + 1;
    _player->play(happenings);
}

void GameView::finishPass() {
    if (!_shown || !isListening()) return;
    agreeWithTheModel();
    (*std::exchange(_shown, std::nullopt))();
}

void GameView::agreeWithTheModel() {
    const auto complain = [](const PieceLook& piece, const char* fault) {
        LOG.warn("%s at %s %s", piece.definition->id.text(), piece.cell.position().c_str(), fault);
    };
    std::vector<ObjectId> strays;
    for (const auto& [id, sprite] : sprites()) {
        const GameObject* object = board().find(id);
        if (object && object->isOnBoard()) continue;
        complain(sprite->model(), "left the board unseen");
        strays.push_back(id);
    }
    for (const ObjectId id : strays) removeObject(id);

    board().forEachObject([&](const GameObject& object) {
        const PieceLook piece = object.look();
        GameSprite* sprite = spriteOf(piece.id);
        if (!sprite) {
            if (!object.isHole() && addObject(piece)) complain(piece, "came to the board unseen");
            return;
        }
        const bool isElsewhere = sprite->model().cell != piece.cell ||
                                 (sprite->position() - centreOf(piece.cell)).length() > HALF_CELL;
        sprite->update(piece);
        if (!isElsewhere) return;
        complain(piece, "got there unseen");
        sprite->resetPosition();
    });
}

void GameView::highlight(ObjectId id, Highlight highlight) {
    GameSprite* sprite = spriteOf(id);
    if (!sprite) return;
    GameEffectManager& effects = Singleton::gameEffectManager();
    switch (highlight) {
    case Highlight::CustomerOrder: return effects.bulgeEffect(*sprite);
    case Highlight::Tutorial: return effects.tutorialBulgeEffect(*sprite);
    case Highlight::TutorialEnd: return effects.stopTutorialBulgeEffect(*sprite);
    }
}

void GameView::showHint(ObjectId firstId, ObjectId secondId) {
    GameSprite *first = spriteOf(firstId), *second = spriteOf(secondId);
    if (!first || !second) return;
    const rt::Point way = second->position() - first->position();
    const rt::Point step = way * (HINT_WIGGLE / std::max(way.length(), 1.f));
    first->wiggle(step);
    second->wiggle(step * -1);
    _hint->flashRound(first->position(), second->position());
    Singleton::gameEffectManager().burst(first->position() + way * 0.5f, {"hint_sparkle"});
}

void GameView::showSelection(std::optional<Cell> cell) {
    if (!cell) return _selector->hide();
    _selector->showAt(centreOf(*cell));
    playSound("hm_sfx_piece_select");
}

}  // namespace game
