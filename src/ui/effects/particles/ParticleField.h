// How particles get on screen
//
// A screen that wants particles adds a field, lets it run, and asks ParticleEffects for presets by name:
//
//     auto& field = add<ParticleField>();
//     field.run(ParticleField::POPUP);
//     Singleton::particleEffects().executePresetEffects(field, {320, 400}, {"title_burst"});
//
// Emitters spawn particles into the field, which moves them in steps of a fixed length. Presets give speeds
// per step, so each preset is tuned for fields of one pace. There are usually fewer steps than frames.
// Between two steps, every particle is drawn on the way to its next place, so that it moves smoothly.
#pragma once
#include "runtime/display/Container.h"
#include "ui/effects/particles/Particle.h"
#include "ui/effects/particles/ParticleCommons.h"
#include "ui/effects/particles/ParticleEmitter.h"

namespace game {

// Sent with the texture's name for each new particle for which no room was reserved.
inline constexpr rt::Message<rt::Name> PARTICLE_CREATED{"particleCreated"};

// Its children are drawn above its particles. It ignores touches.
class ParticleField : public rt::Container {
public:
    struct Pace {
        double period;  // seconds of the frame clock between two steps
        float step;     // seconds by which a step ages the particles
    };
    static constexpr Pace BOARD{0.04, 0.04f}, POPUP{0.02, 0.02f}, CELEBRATION{0.01, 0.02f};

    ParticleField();

    void run(Pace);
    void stop() { _running.end(); }
    void onEnterFrame(float seconds, rt::Point offset = {});  // one step

    int keyIndex(rt::Name key) const { return _commons->keyIndex(key); }
    void addKey(rt::Name key, rt::Name textureName, int initialPoolCount = 0);

    void addEmitter(rt::Ref<ParticleEmitter>);
    void addEmitters(std::span<const rt::Ref<ParticleEmitter>>);
    void removeEmitter(ParticleEmitter&);
    void removeEmitters(std::span<const rt::Ref<ParticleEmitter>>);
    void removeEmitters();  // also removes bursts that are still waiting
    bool containsEmitter(const ParticleEmitter&) const;
    const std::vector<rt::Ref<ParticleEmitter>>& emitters() const { return _emitters; }
    void move(rt::Point);  // moves every emitter
    void moveRelative(rt::Point to, rt::Point from);

    void burst(rt::Ref<ParticleEmitter>, rt::Point at, double delay = 0);
    Particle* spawn(int key);  // null if none may be added; valid until the next spawn
    void removeParticles();    // also frees the room reserved for them
    const std::vector<Particle>& particles() const { return _particles; }

    float spawnRatio() const { return _commons->spawnRatio; }
    rt::Random& random() { return _commons->random; }

    bool forceRenderModeScreen = true;  // draws "add" as "screen", so that overlaps do not turn white
    bool dispensable = false;           // true: spawns nothing on a device without PARTICLES_ENABLED

private:
    ~ParticleField() override;
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;
    void drawParticles(rt::Painter&, const rt::Matrix& toScreen, rt::Look, bool additive) const;
    void advance(double seconds);
    void emit(float seconds);
    void advanceParticles(float seconds);
    void burstWhereItDied(const Particle&);

    rt::Ref<ParticleCommons> _commons;
    std::vector<rt::Ref<ParticleEmitter>> _emitters;
    std::vector<Particle> _particles;  // oldest first
    int _pooled = 0;                   // how many new particles the reserved room can still take
    Pace _pace = POPUP;
    double _sinceStep = 0;
    rt::Point _offset;
    rt::Scope _running{*this}, _waitingBursts{*this};
};

}  // namespace game
