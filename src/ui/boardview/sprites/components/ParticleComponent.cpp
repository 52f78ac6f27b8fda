#include "ui/boardview/sprites/components/ParticleComponent.h"

#include "board/session/Board.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleBezierEffect.h"

namespace game {
namespace {

constexpr rt::Name FUSE[]{"m80_fuseglow_smoke",          "m80_fuseglow_ember",
                          "m80_fusespark_sparks_yellow", "m80_fusespark_glow_white",
                          "m80_fusespark_glow_yellow",   "m80_fusespark_glow_orange"};
constexpr rt::Point FUSE_BY_HITS[]{{32, 0}, {18, -8}, {7, -30}, {7, -30}};
constexpr rt::Point ROCKET_EXHAUST{-15, 20};
constexpr double PORTAL_BEAT = 1.5;

ParticleField& field() {
    return GameView::particleField();
}

void burst(rt::Point at, PresetKeys presets) {
    Singleton::particleEffects().executePresetEffects(field(), at, presets);
}

void burstAsPath(rt::Point at, PresetKeys presets) {
    Singleton::particleEffects().executePresetAdvanceEffects(field(), {&at, 1}, presets);
}

}  // namespace

// A list with one name is the same as that name.
bool ParticleComponent::names(rt::Name builtInEffect) const {
    return std::ranges::any_of(_record.items(), [builtInEffect](PieceData value) {
        return (value.isList() && value.items().size() == 1 ? value.items()[0] : value).asName() ==
               builtInEffect;
    });
}

// ---- lasting emitters ----

void ParticleComponent::addEmitter(rt::Name key, rt::Point offset) {
    removeEmitter(key);
    const auto emitter = Singleton::particleEffects().getPresetEmitter(key);
    if (!emitter) return;
    emitter->jumpTo(_view.position() + offset);
    emitter->follow(_view, offset);
    _emitters.push_back({key, emitter});
    if (_visible) field().addEmitter(emitter);
}

void ParticleComponent::addEmitters(PresetKeys keys, rt::Point offset) {
    for (const rt::Name key : keys) addEmitter(key, offset);
}

void ParticleComponent::removeEmitter(rt::Name key) {
    const auto kept = std::ranges::find(_emitters, key, &Kept::key);
    if (kept == _emitters.end()) return;
    kept->emitter->leaveField();
    _emitters.erase(kept);
}

void ParticleComponent::removeEmitters(PresetKeys keys) {
    for (const rt::Name key : keys) removeEmitter(key);
}

void ParticleComponent::setVisibility(bool visible) {
    if (std::exchange(_visible, visible) == visible) return;
    for (const Kept& kept : _emitters)
        visible ? field().addEmitter(kept.emitter) : kept.emitter->leaveField();
}

void ParticleComponent::ending() {
    for (const Kept& kept : _emitters) kept.emitter->leaveField();
    if (_portalLine) _portalLine->leaveField();
}

// ---- on the board ----

void ParticleComponent::enterPlay() {
    burstAtSource();
    startPassiveParticles();
}

void ParticleComponent::burstAtSource() const {
    const PieceData from = _record["on_spawn_from"];
    if (!from.given()) return;
    if (const GameObject* source = _view.board().getObjectByType(from["source"].asName()))
        burst(centreOf(source->cell(), _view.board()), from["effect"].asNames());
}

void ParticleComponent::startPassiveParticles() {
    if (names("molotov"))
        addEmitters({"molotovLit_smoke_01", "molotovLit_glow_01", "molotovLit_flame_01"}, ROCKET_EXHAUST);
    if (names("iceCube")) addEmitters({"snow_puffing", "iceCube_sparkle_01"});
    for (const rt::Name effect :
         {rt::Name("magicalAmbientParticle"), rt::Name("honeyCoolerBee"), rt::Name("fog")})
        if (names(effect)) addEmitter(effect);
    if (names("portalInlet") || names("portalOutlet")) startPortal(names("portalInlet"));
    updateFuseEmitter(piece().explodeCount);
    applyLayerEffects(piece().explodeCount);
}

void ParticleComponent::startPortal(bool inlet) {
    const auto pulse = [this, inlet] {
        const rt::Point at = _view.position();
        if (!inlet)
            return burst(at + rt::Point{0, -40},
                         {"portal_rings_yellow", "portal_beam_yellow", "portal_yellow"});
        burst(at + rt::Point{0, 10}, {"portal_rings"});
        burst(at + rt::Point{0, 50}, {"portal_beam", "portal_blue"});
    };
    pulse();
    every(PORTAL_BEAT, pulse);

    const auto line = Singleton::particleEffects().getPresetLineEmitter("portal_particles");
    if (!line) return;
    const float height = inlet ? -2 * CELL : -40;
    line->setEnds(_view.position() + rt::Point{-25, height}, _view.position() + rt::Point{25, height});
    field().addEmitter(_portalLine = line);
}

void ParticleComponent::updateFuseEmitter(int explodeCount) {
    if (explodeCount >= 0 && explodeCount < std::ssize(FUSE_BY_HITS) && names("fuse"))
        addEmitters(FUSE, FUSE_BY_HITS[explodeCount]);
}

void ParticleComponent::applyLayerEffects(int explodeCount) {
    const PieceData effects = _record["layerEffects"];
    for (const PieceData effect : effects.items()) removeEmitter(effect["emitterKey"].asName());
    if (const rt::Name key = entryFor(effects, explodeCount)["emitterKey"].asName(); !key.empty())
        addEmitter(key);
}

void ParticleComponent::postMoveFX() {
    burst(_view.position(), _record["on_post_move"].asNames());
}

// ---- hit ----

void ParticleComponent::burstForHit(int explodeCount) {
    updateFuseEmitter(explodeCount);
    const int explodeNum = piece().explodeCount + piece().layerCount;
    if (_record["finalExplodeOnly"].asBool() && explodeCount <= explodeNum) return;

    const rt::Point at = _view.position();
    ParticleEffects& effects = Singleton::particleEffects();
    if (names("transitionSparkEffect")) effects.transitionSparkEffect(field(), at);
    if (names("brownieBurstEffect")) effects.brownieBurstEffect(field(), at);
    if (names("magnetBurstEffect")) {
        effects.magnetBurstEffect(field(), at);
        burst(at, {"MINI_FIRE"});
    }
    burst(at, _record["on_explode"].asNames());
    burstAsPath(at, _record["on_explode_advance"].asNames());
    burstAlongPaths(at);
    applyLayerEffects(explodeCount);
    const PieceData ofLayer = entryFor(_record["layerExplode"], explodeCount);
    burst(at, ofLayer["emitterKey"].asNames());
    burstAsPath(at, ofLayer["advanceEmitterKey"].asNames());
}

void ParticleComponent::burstAlongPaths(rt::Point at) const {
    for (const PieceData path : _record["on_explode_bezier"].items()) {
        std::vector<rt::Point> points;
        for (const PieceData point : path["coords"].items())
            points.push_back(at +
                             rt::Point{float(point["x"].asNumber()), float(point["y"].asNumber())} * CELL);
        ParticleBezierEffectPool::instance().create(field(), path["key"].asName(),
                                                    {.period = path["period"].asNumber(),
                                                     .coords = points,
                                                     .color = rt::Color(path["color"].asInt()),
                                                     .segment = float(path["segment"].asNumber())});
    }
}

}  // namespace game
