#include "ui/boardview/animation/PassPlayer.h"

#include "board/session/GameController.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/boardview/animation/Flights.h"
#include "ui/boardview/animation/LaunchTween.h"
#include "ui/boardview/animation/PieceMotion.h"
#include "ui/boardview/effects/EndGameBonusEffect.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/effects/ShuffleEffect.h"
#include "ui/boardview/sprites/AnimatedSprites.h"
#include "ui/boardview/sprites/PieceSprites.h"

namespace game {
namespace {

using namespace happened;

constexpr double POP_SECONDS = 0.1, COLLAPSE_SECONDS = 0.1, GATHER_SECONDS = 0.3, CHANGE_SECONDS = 0.1;
constexpr double RAINBOW_MORPH_HOLD = 0.5, MAGNET_HOLD = 0.75, MAGNET_HOLD_PER_PIECE = 0.02,
                 CAGE_OPENING_SECONDS = 0.3;
constexpr double WRAP_SECONDS = 1.0 / 14;

// The pieces whose earlier animations a happening waits for.
template <class What> std::array<ObjectId, 2> piecesOf(const What& what) {
    if constexpr (std::same_as<What, Morphed>)
        return {what.before, what.piece.id};
    else if constexpr (requires { what.piece.id; })
        return {what.piece.id};
    else if constexpr (requires { what.piece; })
        return {what.piece};
    else
        return {};
}

template <class What> std::vector<std::pair<double, const What*>> allOf(std::span<const Happening> pass) {
    std::vector<std::pair<double, const What*>> found;
    for (const auto& [time, happened] : pass)
        if (const What* what = std::get_if<What>(&happened)) found.emplace_back(time, what);
    return found;
}

GameEffectManager& effects() {
    return Singleton::gameEffectManager();
}

void bringToFront(GameSprite& sprite) {
    if (rt::Container* layer = sprite.parent()) layer->addChild(sprite);
}

}  // namespace

void PassPlayer::play(std::span<const Happening> pass) {
    _pass = pass;
    for (const Happening& happening : pass)
        std::visit([&](const auto& what) { queue(startOf(happening), what); }, happening.what);
}

// The rules add a thrown piece at once; on screen, the piece that throws it bursts first.
double PassPlayer::startOf(const Happening& happening) const {
    const auto* added = std::get_if<Added>(&happening.what);
    if (!added || added->arrival.kind != Arrival::Launched) return happening.time;
    double start = happening.time;
    for (const auto& [time, hit] : allOf<happened::Hit>(_pass))
        if (hit->piece.cell == added->arrival.from) start = std::max(start, time + POP_SECONDS);
    return start;
}

template <class What> void PassPlayer::queue(double time, const What& what) {
    Singleton::animationManager().queueAnimation({piecesOf(what), time, [player = rt::Weak(this), what] {
                                                      return player ? player.lock()->show(what) : 0.0;
                                                  }});
}

// ---- pieces that arrive ----

double PassPlayer::show(const Added& added) {
    GameSprite* sprite = _view.addObject(added.piece);
    if (!sprite) return 0;
    sprite->enterPlay();
    switch (added.arrival.kind) {
    case Arrival::Refill: sprite->showThroughCells(added.piece.cell); return 0;
    case Arrival::Match: return bearSpecial(*sprite);
    case Arrival::Launched: return LaunchTween::launch(_view, *sprite, added.arrival);
    case Arrival::Surprise: return effects().surpriseEffect(*sprite);
    case Arrival::Placed: break;
    }
    sprite->setScale(0);
    tween(*sprite, 0.3).scale(1).ease(rt::ease::BackOut);
    return CHANGE_SECONDS;
}

// A new special piece pops out of a flash, after the pieces of its match have gathered there.
double PassPlayer::bearSpecial(GameSprite& sprite) {
    const double gathering = GATHER_SECONDS * AnimationManager::speed();
    bringToFront(sprite);
    sprite.setScale(0);
    tween(sprite, 0.35)
        .delay(gathering * 0.8)
        .scale(1)
        .ease(rt::ease::back(rt::ease::Out, 4))
        .onStart([at = sprite.position()] { effects().powerupFlash(at); });
    return gathering;
}

double PassPlayer::show(const Morphed& morphed) {
    _view.removeObject(morphed.before);
    GameSprite* sprite = _view.addObject(morphed.piece);
    if (!sprite) return 0;
    sprite->enterPlay();
    if (morphed.effect == MorphEffect::Appear) return AppearSprite::tweenDuration;
    if (morphed.effect == MorphEffect::Spark) effects().transitionPS(*sprite);
    if (morphed.effect == MorphEffect::None) return 0;
    bringToFront(*sprite);
    sprite->setScale(1.25f);
    tween(*sprite, 0.1).delay(0.05).scale(1).repeat(2).yoyo();
    return CHANGE_SECONDS;
}

// ---- pieces that move ----

double PassPlayer::show(const Moved& moved) {
    GameSprite* sprite = _view.spriteOf(moved.piece);
    if (!sprite || moved.path.empty()) return 0;
    if (moved.motion != Motion::Pulled) sprite->setCell(moved.path.back().cell());
    if (moved.motion == Motion::Shuffled) return 0;  // ShuffleEffect moves the piece
    if (moved.motion == Motion::Thrown) return throwBySpring(*sprite);
    if (moved.motion == Motion::Pulled || isSwiped(moved.piece)) bringToFront(*sprite);
    if (moved.motion == Motion::Pulled && survives(moved.piece)) return PieceMotion::resist(*sprite, moved);
    if (moved.motion == Motion::Wrapped) slideCopyOut(*sprite, moved.path.front().cell());
    const double seconds = PieceMotion::start(*sprite, moved);
    if (moved.motion == Motion::Swap) sprite->passBy(isSwiped(moved.piece) ? 1.2f : 0.8f, seconds);
    return seconds;
}

double PassPlayer::throwBySpring(GameSprite& sprite) {
    constexpr double SECONDS = 0.7;
    const rt::Point spring = sprite.position();
    sprite.arrive();
    _view.addEffect(rt::make<LaunchTween>(sprite, spring, SECONDS)).play();
    return SECONDS;
}

// A piece that leaves the end of a belt comes in elsewhere at the same moment, so a copy of it slides out.
void PassPlayer::slideCopyOut(const GameSprite& sprite, Cell beyond) {
    rt::Container& copy = _view.addEffect(sprite.cloneSprite());
    copy.setPosition(sprite.position());
    tween(copy, WRAP_SECONDS).position(_view.centreOf(beyond)).alpha(0).then(removalOf(copy));
}

double PassPlayer::show(const SwapFailed& failed) {
    GameSprite* sprite = _view.spriteOf(failed.piece);
    if (!sprite) return 0;
    if (isSwiped(failed.piece)) bringToFront(*sprite);
    sprite->failmove(_view.centreOf(failed.towards));
    return 0;
}

// When two pieces change places, the first happening is about the one that the player moved.
bool PassPlayer::isSwiped(ObjectId piece) const {
    if (const auto* failed = std::get_if<SwapFailed>(&_pass.front().what)) return failed->piece == piece;
    const auto* moved = std::get_if<Moved>(&_pass.front().what);
    return moved && moved->motion == Motion::Swap && moved->piece == piece;
}

bool PassPlayer::survives(ObjectId piece) const {
    const GameObject* object = _view.board().find(piece);
    return object && object->isOnBoard();
}

double PassPlayer::show(const Shuffling&) {
    return _view.addEffect(rt::make<ShuffleEffect>(_view)).start();
}

// ---- pieces that change ----

double PassPlayer::show(const Changed& changed) {
    GameSprite* sprite = _view.spriteOf(changed.piece.id);
    if (!sprite) return 0;
    const bool recoloured = sprite->model().color != changed.piece.color;
    sprite->changeTo(changed.piece);
    sprite->showWork();
    if (auto* spring = dynamic_cast<SpringSprite*>(sprite)) spring->springEffect(targetOf(*spring));
    if (!recoloured) return 0;
    sprite->flinch();
    return CHANGE_SECONDS;
}

SpringTargetSprite* PassPlayer::targetOf(const GameSprite& spring) const {
    for (const auto& [id, sprite] : _view.sprites()) {
        auto* target = dynamic_cast<SpringTargetSprite*>(sprite.get());
        if (target && target->model().data.asInt() == spring.model().data.asInt()) return target;
    }
    return nullptr;
}

double PassPlayer::show(const Acted& acted) {
    GameSprite* sprite = _view.spriteOf(acted.piece);
    return sprite ? sprite->act(acted.kind) : 0;
}

double PassPlayer::show(const ModifierHit& hit) {
    GameSprite* sprite = _view.spriteOf(hit.piece.id);
    if (!sprite) return 0;
    sprite->changeTo(hit.piece);
    sprite->flinch();
    if (hit.piece.modifier != ModifierType::NONE) return 0;
    effects().modifierBreakEffect(*sprite, hit.modifier);
    return hit.modifier == ModifierType::CAGE ? CAGE_OPENING_SECONDS : CHANGE_SECONDS;
}

// ---- pieces that leave ----

double PassPlayer::show(const happened::Hit& hit) {
    GameSprite* sprite = _view.spriteOf(hit.piece.id);
    if (!sprite) return 0;
    sprite->takeHit(hit);
    effects().createMatchEffectOnSprite(*sprite, hit.shape, hit.morphType);
    if (!hit.gone) {
        sprite->flinch();
        if (hit.playEffect) effects().debrisEffect(*sprite);
        return POP_SECONDS * AnimationManager::speed();
    }

    const rt::Ref<GameSprite> leaving = _view.releaseObject(hit.piece.id);
    if (hit.shape == BreakType::BUTTERFLY) {  // the rocket is already in the air
        leaving->removeFromParent();
        return 0;
    }
    if (hit.mergesInto && hit.shape == BreakType::DEFAULT) {
        if (hit.playEffect) effects().explodeEffect(*leaving, hit.multiplier);
        return gather(*leaving, hit.mergeCell);
    }
    return pop(*leaving, hit, holdOf(hit));
}

// A rainbow and a magnet stay on the board for as long as they work.
double PassPlayer::holdOf(const happened::Hit& hit) const {
    if (hit.shape == BreakType::MAGNET || hit.shape == BreakType::DOUBLE_MAGNET) {
        const auto isPulled = [](const auto& move) { return move.second->motion == Motion::Pulled; };
        return MAGNET_HOLD +
               MAGNET_HOLD_PER_PIECE * double(std::ranges::count_if(allOf<Moved>(_pass), isPulled));
    }
    const double morphHold = hit.morphType == "rainbow" ? RAINBOW_MORPH_HOLD * AnimationManager::speed() : 0;
    return std::max(morphHold, secondsOfBeamsFrom(hit.piece));
}

double PassPlayer::gather(GameSprite& sprite, Cell towards) {
    const double seconds = GATHER_SECONDS * AnimationManager::speed();
    tween(sprite, seconds * 0.8)
        .position(_view.centreOf(towards))
        .scale(0.8f)
        .ease(rt::ease::BackIn)
        .then(removalOf(sprite));
    return seconds;
}

// The piece swells, bursts and shrinks away. With `holdSeconds` it swells for longer, and trembles. The board
// waits only until it bursts.
double PassPlayer::pop(GameSprite& sprite, const happened::Hit& hit, double holdSeconds) {
    const double swelling = POP_SECONDS * AnimationManager::speed() + holdSeconds;
    bringToFront(sprite);
    sprite.standAtItsMiddle();
    const bool atWork = holdSeconds > 0 && hit.piece.definition->isPowerup;
    if (atWork) _view.effectsContainer().addChild(sprite);
    if (holdSeconds > 0) {
        sprite.setRotation(-0.09f);
        tween(sprite, 0.05).rotation(0.09f).endless().yoyo();
    }
    tween(sprite, swelling).scale(atWork ? 1.45f : 1.15f).then([this, hit, held = rt::Weak(sprite)] {
        GameSprite& bursting = *held.get();
        if (hit.playEffect) effects().explodeEffect(bursting, hit.multiplier);
        tween(bursting, COLLAPSE_SECONDS)
            .scale(0.3f)
            .alpha(0)
            .ease(rt::ease::QuadIn)
            .then(removalOf(bursting));
    });
    return swelling;
}

// The time from the piece's hit until the last beam has arrived. If a rainbow was swapped with a special
// piece, this includes the beams that start at that piece.
double PassPlayer::secondsOfBeamsFrom(const PieceLook& piece) const {
    if (!piece.definition->isPowerup) return 0;
    const bool isRainbow = piece.type() == GameObjectType::RAINBOW;
    double hitAt = 0, lastArrival = 0;
    for (const auto& [time, hit] : allOf<happened::Hit>(_pass))
        if (hit->piece.id == piece.id) hitAt = time;
    for (const auto& [time, flight] : allOf<Flight>(_pass)) {
        const bool own =
            flight->source == piece.id || (isRainbow && flight->from.distanceTo(piece.cell) <= 1);
        if (own && flight->kind == Flight::RainbowTrail)
            lastArrival = std::max(lastArrival, time + flight->duration);
    }
    return std::max(0.0, lastArrival - hitAt);
}

double PassPlayer::show(const Removed& removed) {
    const rt::Ref<GameSprite> sprite = _view.releaseObject(removed.piece);
    if (!sprite) return 0;
    tween(*sprite, COLLAPSE_SECONDS)
        .delay(secondsUntilLandedOn(*sprite))
        .scale(0.6f)
        .alpha(0)
        .then(removalOf(*sprite));
    return 0;
}

// If a new piece is thrown onto the cell of a removed one, the old piece stays until the new one lands.
double PassPlayer::secondsUntilLandedOn(const GameSprite& sprite) const {
    for (const Happening& happening : _pass) {
        const auto* added = std::get_if<Added>(&happening.what);
        if (!added || added->arrival.kind != Arrival::Launched) continue;
        if (added->piece.id == sprite.model().id) return 0;  // the removed piece is the thrown one
        if (added->piece.cell == sprite.model().cell &&
            added->piece.definition->boardLayer == sprite.boardLayer())
            return startOf(happening) - happening.time + LaunchTween::SECONDS - COLLAPSE_SECONDS;
    }
    return 0;
}

double PassPlayer::show(const Undone&) {
    const auto falling = _view.layer(Layer::PIECES).children();
    for (const auto& sprite : falling) {
        const rt::Point start = sprite->position();
        _view.addEffect(sprite);
        tween(*sprite, 0.1).y(start.y - randomBetween(10, 20)).rotation(randomBetween(-0.4f, 0.4f));
        tween(*sprite, randomBetween(1, 1.3f))
            .delay(0.1)
            .position(start + rt::Point{randomBetween(-50, 50), 800})
            .ease(rt::ease::QuadIn)
            .then(removalOf(*sprite));
    }
    _view.init();
    for (const auto& [id, sprite] : _view.sprites()) sprite->enterPlay();
    return 0;
}

// ---- effects ----

double PassPlayer::show(const Blast& blast) {
    effects().createMatchEffect(_view.centreOf(blast.cell), blast.shape);
    return 0;
}

double PassPlayer::show(const Flight& flight) {
    if (flight.kind != Flight::BonusStar) return startFlight(_view, flight, cargoOf(flight));
    return _view.addEffect(rt::make<EndGameBonusEffect>())
        .start(_view.movesCounterPosition(), _view.centreOf(flight.to), _view.spriteOf(flight.target));
}

// Returns the shape of the blast where the rocket lands.
BreakType PassPlayer::cargoOf(const Flight& flight) const {
    for (const auto& [time, blast] : allOf<Blast>(_pass))
        if (blast->cell == flight.to) return blast->shape;
    return BreakType::DEFAULT;
}

double PassPlayer::show(const Sound& sound) {
    playSound(sound.name, {sound.multiple, sound.interruptable});
    return 0;
}

double PassPlayer::show(const Effect& effect) {
    effects().burst(_view.centreOf(effect.cell), {effect.preset});
    return 0;
}

double PassPlayer::show(const Shaken&) {
    for (const auto& [id, sprite] : _view.sprites())
        if (sprite->boardLayer() == Layer::PIECES && !rt::isTweening(*sprite)) sprite->tremble();
    return 0;
}

}  // namespace game
