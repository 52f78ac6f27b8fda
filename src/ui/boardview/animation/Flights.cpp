#include "ui/boardview/animation/Flights.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/animation/LaunchTween.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/sprites/TransMachineSprite.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/Ribbon.h"

namespace game {
namespace {

class FlightEffect : public rt::Container {
public:
    FlightEffect(const GameView& view, const happened::Flight& flight)
        : _flight(flight), _from(view.centreOf(flight.from)), _to(view.centreOf(flight.to)) {}

protected:
    void leaveTrail(rt::DisplayObject& leader, PresetKeys presets) {
        Singleton::particleEffects().trail(GameView::particleField(), leader, presets);
    }

    happened::Flight _flight;
    rt::Point _from, _to;
};

rt::Name plateOf(BreakType cargo) {
    switch (cargo) {
    case BreakType::ROW: return "row_breaker";
    case BreakType::COLUMN: return "column_breaker";
    case BreakType::X: return "x_breaker";
    case BreakType::BOMB: return "bomb_breaker";
    default: return {};
    }
}

// The rocket swings out wide, nose first, and grows on the way as if it rose from the board. A mark shows
// where it will hit.
class RocketFlight : public FlightEffect {
public:
    using FlightEffect::FlightEffect;

    void start(const Board& board, BreakType cargo, rt::Weak<GameSprite> target) {
        addSight();
        auto& craft = add<rt::Container>();
        craft.setPosition(_from);
        if (const rt::Name plate = plateOf(cargo); !plate.empty()) craft.addChild(centredImage(plate));
        const GameObjectDef* kind =
            board.config().definitionForTypeAndColor(GameObjectType::ROCKET, _flight.color);
        rt::Image& rocket = craft.addChild(centredImage(kind ? kind->textureName(0) : rt::Name("rocket")));

        addChildAt(rt::make<Ribbon>(craft, 0xf0620a, 34.f, 0.3), 0);
        leaveTrail(craft, {"molotovTrail_smoke_01", "molotovTrail_fire_01"});
        playSound(SoundIds::SOUND_MOLOTOV_LAUNCH);
        const rt::Path path = course(areaOf(board));
        steer(rocket, path);
        tween(craft, _flight.duration / 2).scale(2.5f).repeat(1).yoyo();
        tween(craft, _flight.duration)
            .along(path)
            .homing([this, target] { return _to = target ? target.get()->position() : _to; })
            .ease(rt::ease::SineIn)
            .then([this, remove = removalOf(craft)] {
                remove();
                explode();
            });
    }

private:
    void addSight() {
        rt::Image& sight = addChild(centredImage("rocket_target", _to));
        sight.setScale(1.8f);
        sight.setAlpha(0);
        tween(sight, std::min(0.25, _flight.duration)).scale(1).alpha(1);
        tween(sight, _flight.duration).rotation(rt::PI / 2).then(removalOf(sight));
    }

    // The rocket starts with the rotation that it had in its cell, then turns towards its path.
    void steer(rt::Image& rocket, const rt::Path& path) {
        constexpr float NOSE = rt::radians(55);  // the drawing points this far above east
        constexpr double TURNING_SECONDS = 0.14;
        const float offCourse = std::remainder(path.angleAt(0) + NOSE, 2 * rt::PI);
        tween(rocket, _flight.duration)
            .ease(rt::ease::Linear)
            .count(0, _flight.duration, [&rocket, path, offCourse, whole = _flight.duration](double time) {
                const float heading = path.angleAt(rt::ease::SineIn(float(time / whole))) + NOSE;
                rocket.setRotation(heading - offCourse * float(std::max(0.0, 1 - time / TURNING_SECONDS)));
            });
    }

    // The path curves towards the middle of the board.
    rt::Path course(const rt::Rect& board) const {
        const rt::Point way = _to - _from, middle = rt::lerp(_from, _to, 0.35f);
        const rt::Point aside = rt::Point{-way.y, way.x} * randomBetween(0.4f, 0.7f);
        const bool inward =
            (middle + aside - board.center()).length() < (middle - aside - board.center()).length();
        return rt::Path::bezier({_from, inward ? middle + aside : middle - aside, _to});
    }

    void explode() {
        Singleton::gameEffectManager().burst(_to, {"molotovExplosion_fire_01", "molotovExplosion_bright_01",
                                                   "molotovExplosion_flame_01", "molotovExplosion_glass_01",
                                                   "molotovExplosion_ring_01"});
        playSound(SoundIds::SOUND_EXPLODE_ROCKET);
        after(0.3, [this] { removeFromParent(); });
    }
};

// A jet of juice in the colour of the fruit. It stretches to its target, then flows into it.
class RainbowTrail : public FlightEffect {
public:
    using FlightEffect::FlightEffect;

    void start() {
        const Color color = isMatchColor(_flight.color) ? _flight.color : Color::RED;
        const float angle = (_to - _from).angle();
        rt::FrameClip& beam = addChild(clipOf(inColor("rainbowbeam_", color), 12));
        const float fullScale = (_to - _from).length() / beam.width();
        beam.alignPivot(0, 0.5f);
        beam.setPosition(_from);
        beam.setRotation(angle);
        beam.setScale(0, 3);
        beam.play();
        rt::Timeline& flow = timeline();
        flow.append(beam, _flight.duration).scaleX(fullScale);
        flow.append(beam, _flight.duration).scaleX(0).position(_to);
        flow.then(removalOf(*this));

        rt::Image& head = addChild(centredImage(inColor("rainbowbeam_head_", color), _from));
        head.setRotation(angle);
        tween(head, _flight.duration).position(_to).then([this, remove = removalOf(head)] {
            remove();
            charge();
        });
    }

private:
    void charge() {
        const rt::Name preset = inColor("charged_hold_", _flight.color);
        for (const auto& glow :
             Singleton::particleEffects().createPresetEffects(GameView::particleField(), _to, {preset}))
            glow->leaveFieldAfter(_flight.duration);
    }
};

// A cloning machine's charge. It follows its target, and pulses in the second half of the flight.
class CloningCharge : public FlightEffect {
public:
    using FlightEffect::FlightEffect;

    void start(rt::Weak<GameSprite> target) {
        rt::Image& charge = addChild(centredImage("cloningMachingParticle", _from));
        charge.setScale(0.5f);
        leaveTrail(charge, {"cloningMachineTrail"});
        tween(charge, 0.125).delay(_flight.duration / 2).scale(0.75f).endless().yoyo();
        tween(charge, _flight.duration)
            .position(_to)
            .homing([this, target] { return target ? target.get()->position() : _to; })
            .then(removalOf(*this));
    }
};

class MoleculeFlight : public FlightEffect {
public:
    using FlightEffect::FlightEffect;

    void start(const Board& board) {
        const GameObject* target = board.find(_flight.target);
        auto& molecule = add<TransMachineMoleculeElement>();
        molecule.updateSprite(target ? target->look().moleculeState : 1);
        molecule.setPivot(CELL_CENTRE);
        molecule.setPosition(_from);
        tween(molecule, _flight.duration).position(_to).then(removalOf(*this));
    }
};

void throwLeaf(GameView& view, const happened::Flight& flight) {
    if (GameSprite* cannon = view.spriteOf(flight.source)) cannon->flinch();
    if (GameSprite* fruit = view.spriteOf(flight.target))
        view.addEffect(rt::make<LaunchTween>(*fruit, view.centreOf(flight.from), flight.duration)).play();
}

// The drawing points up, hence the quarter turn.
void squirt(GameView& view, const happened::Flight& flight) {
    const float angle = (view.centreOf(flight.to) - view.centreOf(flight.from)).angle() + rt::PI / 2;
    if (const GameSprite* splasher = view.spriteOf(flight.source))
        Singleton::gameEffectManager().addSplasherColumn(*splasher, angle, 0);
}

}  // namespace

double startFlight(GameView& view, const happened::Flight& flight, BreakType cargo) {
    using Flight = happened::Flight;
    if (flight.kind == Flight::Rocket)
        view.addEffect(rt::make<RocketFlight>(view, flight))
            .start(view.board(), cargo, view.spriteOf(flight.target));
    if (flight.kind == Flight::RainbowTrail) view.underglow().add<RainbowTrail>(view, flight).start();
    if (flight.kind == Flight::CloningCharge)
        view.addEffect(rt::make<CloningCharge>(view, flight)).start(view.spriteOf(flight.target));
    if (flight.kind == Flight::Molecule)
        view.addEffect(rt::make<MoleculeFlight>(view, flight)).start(view.board());
    if (flight.kind == Flight::Leaf) throwLeaf(view, flight);
    if (flight.kind == Flight::SplasherJet) squirt(view, flight);
    return flight.kind == Flight::RainbowTrail ? 2 * flight.duration : flight.duration;
}

}  // namespace game
