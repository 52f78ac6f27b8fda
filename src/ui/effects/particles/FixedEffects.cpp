// The effects of ParticleEffects that are written in code, not as presets.
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

struct Spread {
    float average, deviation;
};

// Particles that fly in all directions.
rt::Ref<ParticleEmitter> scatter(rt::Name key, int count, Spread life, Spread scale, Spread speed) {
    const auto emitter = rt::make<ParticleEmitter>();
    emitter->key = {key};
    emitter->forceCount = count;
    emitter->lifeAvg = life.average;
    emitter->lifeDev = life.deviation;
    emitter->scaleAvg = scale.average;
    emitter->scaleDev = scale.deviation;
    emitter->birth = 0;
    emitter->setVelocity(speed.average, speed.deviation, 0, 2 * rt::PI);
    return emitter;
}

rt::Ref<ParticleEmitter> wanderingSparks(rt::Name key, float scale) {
    const auto sparks = scatter(key, 15, {0.4f, 0.25f}, {scale, 0.5f}, {8, 0.5f});
    sparks->setJitter(2, 2, 0.003f, 0.94f);
    return sparks;
}

// The flash of an exploding magnet: a swelling core, a ring and eight rays.
class MagnetFlash : public rt::Container {
    void build() override {
        Container::build();
        rt::Image& core = addCentred("magnetCenter");
        rt::Timeline& swelling = timeline();
        swelling.append(core, 0.4).scale(8).ease(rt::ease::QuadIn);
        swelling.append(core, 0.4).scale(0.5);
        tween(addCentred("magnetCircle"), 0.7).scale(16).alpha(0);
        for (int i = 0; i < 8; ++i) addRay(rt::radians(45.f * float(i)));
        after(SECONDS, [this] { removeFromParent(); });
    }

    rt::Image& addCentred(std::string_view texture) {
        auto& image = add<rt::Image>(Singleton::assetManager().getTexture(texture));
        image.alignPivot();
        return image;
    }

    void addRay(float angle) {
        auto& arm = add<rt::Container>();
        arm.setRotation(angle);
        auto& ray = arm.add<rt::Image>(Singleton::assetManager().getTexture("magnetLazer"));
        ray.alignPivot(0, 0.5f);
        ray.setScale(0.3f, 1.2f);
        tween(ray, SECONDS).scale(3, 0.3f).x(2 * ray.texture().width());
    }

    static constexpr double SECONDS = 0.8;
};

}  // namespace

void ParticleEffects::transitionSparkEffect(ParticleField& field, rt::Point at, double delay) {
    const auto flash = scatter("particle2", 1, {0.4f, 0}, {4, 0}, {0, 0});
    flash->birth = 0.2f;
    field.burst(wanderingSparks("particle2", 0.5f), at, delay);
    field.burst(flash, at, delay);
}

void ParticleEffects::brownieBurstEffect(ParticleField& field, rt::Point at, double delay) {
    field.burst(wanderingSparks("brownieBurst", 1.5f), at, delay);
}

void ParticleEffects::magnetBurstEffect(ParticleField& field, rt::Point at) {
    const auto sparks = scatter("magnetSpark", 200, {3, 0}, {0.2f, 1.5f}, {20, 1.2f});
    sparks->jitterDamp = 0.95f;
    sparks->setFinalTarget(at, 0.2f, 0.8f, 0.9f);
    field.burst(sparks, at);
    field.add<MagnetFlash>().setPosition(at);
}

void ParticleEffects::breakerBurst(ParticleField& field, const rt::DisplayObject& sprite) {
    const auto sparks = scatter("breakerSpark", 25, {0.4f, 0.25f}, {0.6f, 0.5f}, {15, 0.5f});
    sparks->jitterDamp = 0.92f;
    field.burst(sparks, sprite.position());
}

void ParticleEffects::confettiEffect(ParticleField& field) {
    const rt::Rect stage = field.globalMatrix().inverted().apply(rt::Rect::of(rt::runtime().stage().size()));
    for (int blast = 0; blast < 6; ++blast)
        confettiBlast(field, 0.1 + 0.3 * blast, 0.1f * float(blast + 1), stage,
                      blast % 2 == 0 ? Side::Left : Side::Right);
}

void ParticleEffects::confettiBlast(ParticleField& field, double delay, float yRatio, const rt::Rect& area,
                                    Side side) {
    constexpr float OUTSIDE = 50;
    const float y = yRatio * area.bottom();
    if (side != Side::Right)
        executePresetEffects(field, {area.x - OUTSIDE, y},
                             {"confettiFireworksBlast", "confettiFireworksTrail", "confettiLR", "confettiLG",
                              "confettiLB", "confettiLY", "confettiLP"},
                             delay);
    if (side != Side::Left)
        executePresetEffects(field, {area.right() + OUTSIDE, y},
                             {"confettiFireworksBlast", "confettiFireworksTrail", "confettiRR", "confettiRG",
                              "confettiRB", "confettiRY", "confettiRP"},
                             delay);
}

}  // namespace game
