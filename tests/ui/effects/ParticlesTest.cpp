/*
 * Spawns particles from presets into a field, moves time on and checks how many are alive, where
 * they are and how they look. The fixture loads textures and packed presets, and tests usually add
 * a preset "p" of their own from a short JSON text. Time passes in two ways: step calls the field
 * directly with a fixed step, while ground.wait runs the whole simulated game and moves a field
 * that was started with run. Emitters for lines, paths, trails and pooled effects put their
 * particles into the same field, so tests clear it or let it die out between counts.
 */
#include "data/formats/Json.h"
#include "runtime/display/Quad.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"
#include "support/Ground.h"
#include "ui/effects/particles/BaseParticleEffect.h"
#include "ui/effects/particles/ParticleBezierEffect.h"
#include "ui/effects/particles/ParticleCreator.h"
#include "ui/effects/particles/ParticleOptimizer.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct Particles : testing::Test {
    // Order matters: the preset data is queued and loaded before parsePresets reads it, and the
    // field is added last.
    Particles() {
        Singleton::bootstrapConfig().init();
        Singleton::assetLoader().loadSceneAtOnce("loadingAssets");
        Singleton::assetLoader().loadSceneAtOnce("perm");
        Singleton::assetManager().enqueue("JSONData/ParticleSystem.data");
        Singleton::assetManager().loadQueueAtOnce();
        effects.parsePresets();
        field = &ground.stage().add<ParticleField>();
    }

    // Reads `json` as the preset "p", with a texture of 32 pixels.
    void preset(std::string_view json) {
        rt::Value settings = rt::parseJson(json);
        // Replaces any "key" in the given JSON, so test presets use the texture "glow".
        settings.set("key", rt::Value::array({"glow"}));
        effects.readPresets(rt::Value::object({{"fileName", "test"},
                                               {"names", rt::Value::array({"p"})},
                                               {"settings", rt::Value::object({{"p", settings}})}}));
    }
    // The reference points into the field's own container, so it must not be used after that
    // particle is removed. The preset has to spawn at least one particle, or front() has nothing
    // to refer to.
    const Particle& burst(std::string_view json, rt::Point at = {100, 100}) {
        preset(json);
        effects.executePresetEffects(*field, at, {"p"});
        return field->particles().front();
    }
    void step(int times, float seconds = 0.04f) {
        while (times-- > 0) field->onEnterFrame(seconds);
    }
    int alive() const { return int(field->particles().size()); }

    test::Ground ground;
    // Bound after the ground is built, because members are initialised in the order of their
    // declaration.
    ParticleEffects& effects = Singleton::particleEffects();
    ParticleField* field;
};

TEST_F(Particles, every_packed_preset_has_its_textures_and_dies_out) {
    Singleton::assetLoader().loadSceneAtOnce("game");
    for (const rt::Name texture : effects.textureKeys())
        EXPECT_TRUE(Singleton::assetManager().hasTexture(texture)) << texture.text();
    for (const rt::Name name : effects.getPresetKeys()) {
        effects.executePresetEffects(*field, {320, 500}, {name});
        EXPECT_GT(alive(), 0) << name.text();
        // 150 steps of 0.04 are 6 seconds, the longest that a packed preset may keep particles
        // alive.
        step(150);
        EXPECT_EQ(alive(), 0) << name.text();
    }
}

TEST_F(Particles, slow_fields_spawn_fewer_unless_spawning_is_forced) {
    const struct {
        bool forced;
        float stepSeconds;
        int of200;
    } cases[] = {{true, 0.04f, 200}, {false, 0.04f, 13}, {false, 0.02f, 138}, {false, 0.01f, 160}};
    for (const auto& [forced, stepSeconds, of200] : cases) {
        ParticleCommons::instance().forceSpawn = forced;
        ParticleCommons::instance().spawnRatioLimiter = 0.8f;
        field->removeParticles();
        // Gives the field a history of steps at this speed before the burst, whose size depends on
        // it.
        step(100, stepSeconds);
        burst(R"({"forceCount": 200})");
        EXPECT_EQ(alive(), of200) << stepSeconds;
    }
}

TEST_F(Particles, lines_and_paths_spawn_along_their_way_until_they_are_switched_off) {
    preset(R"({"lifeAvg": 1, "spawnDelay": 0.04})");
    const std::vector<rt::Point> path{{0, 300}, {100, 300}, {200, 300}};
    const auto expectAllAt = [&](float y) {
        // Without this an empty field would pass, since the loop would have nothing to compare.
        EXPECT_GT(alive(), 0);
        for (const Particle& particle : field->particles()) EXPECT_NEAR(particle.position.y, y, 1);
    };
    effects.executePresetLineEffects(*field, {0, 50}, {200, 50}, {"p"});
    expectAllAt(50);
    // 4 seconds against a life of about 1, so the particles of the line are gone before the path
    // is checked.
    step(100);
    effects.executePresetAdvanceEffects(*field, path, {"p"});
    expectAllAt(300);

    effects.activatePresetAdvanceEffects(*field, path, {"p"});
    effects.activatePresetLineEffects(*field, {0, 50}, {200, 50}, {"p"});
    // Both kinds run under the same name "p"; stopping the line must leave the path emitter
    // running.
    effects.deactivatePresetLineEffects(*field, {"p"});
    step(100);
    expectAllAt(300);
    effects.deactivatePresetAdvanceEffects(*field, {"p"});
    step(100);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, a_flow_keeps_its_rhythm) {
    // 30 steps of 0.04 are 1.2 seconds. A delay of 0.1 is first reached after 3 steps, which gives
    // 30 / 3 = 10. A delay of 0.01 gives 4 a step, 120 in all. In the last case 0.5 seconds hold
    // 12 whole steps, and the pause outlasts the remaining time.
    const std::pair<const char*, int> inThirtySteps[] = {
        {R"({"spawnDelay": 0.1})", 10},
        {R"({"spawnDelay": 0.01})", 120},
        {R"({"spawnDelay": 0.04, "duration": 0.5, "pause": 1})", 12}};
    for (const auto& [settings, count] : inThirtySteps) {
        preset(settings);
        effects.activatePresetEffects(*field, {}, {"p", "noSuchPreset"});
        step(30);
        effects.deactivatePresetEffects(*field, {"p"});
        // Further steps after switching off must not add to the count.
        step(5);
        EXPECT_EQ(alive(), count) << settings;
        field->removeParticles();
    }
}

TEST_F(Particles, a_particle_falls_by_its_size_and_fades_in_and_out) {
    const Particle& particle = burst(R"({"scaleAvg": 0.5, "gravity": 0.125, "lifeAvg": 1})");
    step(3, 0.05f);
    // The speed grows by 2 a step: texture size 32 x scale 0.5 x gravity 0.125. The distances are
    // therefore 2, 4 and 6, whatever the length of the step.
    EXPECT_FLOAT_EQ(particle.position.y, 100 + 2 + 4 + 6);
    // At 0.15 seconds of a life of 1 the particle is half faded in, and its scale is half of 0.5.
    // The same alpha returns at 0.85, after 17 steps in all, on the way out.
    EXPECT_NEAR(particle.pose().alpha, 0.5, 1e-5);
    EXPECT_NEAR(particle.pose().scaleX, 0.25, 1e-5);

    // The pose can be asked for ahead of time; a full step ahead must match the place the next
    // step really reaches.
    const Particle::Pose justBeforeTheStep = particle.pose(1, 0.05f);
    step(1, 0.05f);
    EXPECT_EQ(particle.pose().at, justBeforeTheStep.at);
    step(13, 0.05f);
    EXPECT_NEAR(particle.pose().alpha, 0.5, 1e-5);
}

TEST_F(Particles, a_scale_curve_takes_the_place_of_growing_and_shrinking) {
    const Particle& particle = burst(R"({"bezierScale": "0,1,0", "lifeAvg": 1, "stretchx": 3})");
    step(5, 0.1f);
    // Half way through its life the curve 0, 1, 0 gives 2 x 0.5 x 0.5 x 1 = 0.5. The stretch of 3
    // is not yet reached here: the width is twice the height.
    EXPECT_NEAR(particle.pose().scaleY, 0.5, 1e-5);
    EXPECT_NEAR(particle.pose().scaleX, 1, 1e-5);
}

TEST_F(Particles, dying_particles_burst_again_where_they_died) {
    burst(R"({"forceCount": 2, "recursiveDepth": 2, "lifeAvg": 0.1, "veloMagnitude": 10})");
    // The life of 0.1 ends in the third step, at 0.12, and both particles leave two new ones.
    step(3);
    EXPECT_EQ(alive(), 4);
    // The parent moved three steps of 10 from 100 to 130, and the new particle already moved once
    // in the step of its birth.
    EXPECT_FLOAT_EQ(field->particles().back().position.x, 140);
    // Two steps are enough this time, since the step of their birth counted as well. The depth of
    // 2 is then used up, so the last 8 die without another burst.
    step(2);
    EXPECT_EQ(alive(), 8);
    step(3);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, the_sparks_of_a_magnet_come_home_and_its_light_goes_out) {
    // Starts the field on the game's own clock, which the waits below rely on.
    field->run(ParticleField::BOARD);
    effects.magnetBurstEffect(*field, {320, 500});
    EXPECT_EQ(alive(), 200);
    ground.wait(1);
    EXPECT_GT(alive(), 180) << "they turn back before they go out";
    ground.wait(1.8);
    EXPECT_LT(alive(), 20);
    EXPECT_EQ(field->numChildren(), 0);
}

TEST_F(Particles, a_trail_keeps_to_its_leader_and_ends_with_it) {
    preset(R"({"spawnDelay": 0.002})");
    auto& leader = ground.stage().add<rt::Quad>();
    effects.trail(*field, leader, {"p"});
    leader.setPosition(200, 0);
    // One step of 0.04 holds 20 spawns at a delay of 0.002. They must be spread along the way from
    // 0 to 200 instead of all sitting at the leader's new place.
    step(1);
    // Needs at least one particle, as minmax has no result for an empty range.
    const auto [least, most] =
        std::ranges::minmax(field->particles(), {}, [](auto& p) { return p.position.x; });
    EXPECT_LT(least.position.x, 50);
    EXPECT_GT(most.position.x, 150);
    leader.removeFromParent();
    step(1);
    EXPECT_TRUE(field->emitters().empty());
}

TEST_F(Particles, a_travelling_trail_bursts_at_both_ends_and_leaves_the_field) {
    // The long life keeps the particles of the start and the way alive until the last check.
    preset(R"({"lifeAvg": 9, "spawnDelay": 0.02})");
    field->run(ParticleField::BOARD);
    effects.staticTrailEmission(*field, {{10, 50}, {410, 50}, 1, rt::ease::Linear}, {"p"}, {"p"}, {"p"});
    EXPECT_EQ(alive(), 1);
    ground.wait(0.5);
    // Half way the trail is near 10 + 400 x 0.5 = 210; the tolerance leaves room for the spawn
    // delay.
    EXPECT_NEAR(field->particles().back().position.x, 200, 30);
    ground.wait(0.6);
    EXPECT_TRUE(field->emitters().empty());
    // The closing burst is added last, so the back of the list is the particle at the end point.
    EXPECT_EQ(field->particles().back().position, (rt::Point{410, 50}));
}

TEST_F(Particles, a_written_path_is_sampled_within_its_range) {
    preset(R"({"bezierEmitter": "0,0>100,0>100,100"})");
    const auto emitter = effects.getPresetAdvanceEmitter("p");
    // A range with equal ends pins the sample to the middle of the curve: half of (100, 0) plus a
    // quarter of (100, 100) is (75, 25).
    emitter->setBezierRange(0.5f, 0.5f);
    emitter->emitForce(*field);
    EXPECT_EQ(field->particles().at(0).position, (rt::Point{75, 25}));
}

TEST_F(Particles, a_bezier_effect_sweeps_its_path_and_returns_to_the_pool) {
    preset(R"({"spawnDelay": 0.04})");
    field->run(ParticleField::BOARD);
    const rt::Point path[] = {{0, 10}, {500, 10}};
    auto& pool = ParticleBezierEffectPool::instance();
    pool.createMulti(*field, {"p", "noSuchPreset"},
                     {.period = 1, .coords = path, .color = 0xff0000, .segment = 0});
    ground.wait(2.1);
    // Particles are kept in the order they were spawned, so rising x shows that the emitter swept
    // the path in one direction.
    EXPECT_TRUE(std::ranges::is_sorted(field->particles(), {}, [](auto& p) { return p.position.x; }));
    EXPECT_GT(field->particles().back().position.x, 450);
    EXPECT_EQ(field->particles().back().tint, 0xff0000u);
    EXPECT_TRUE(field->emitters().empty());
    // Two names were given, so two effects lie idle, the one for the unknown preset among them.
    EXPECT_EQ(pool.idleCount(), 2);
}

TEST_F(Particles, the_optimizer_remembers_the_largest_need) {
    const auto optimizer = rt::make<ParticleOptimizer>(*field);
    // Pairs of burst size and count stored afterwards. The two are not the same number: 80 leaves
    // the stored 50 as it is, and 120 raises it to 70.
    for (const auto& [needed, stored] : {std::pair{50, 50}, {80, 50}, {120, 70}}) {
        burst(R"({"forceCount": )" + std::to_string(needed) + "}");
        // The field is empty when the optimizer looks, so the need has to come from what was noted
        // during the burst.
        field->removeParticles();
        optimizer->optimizeParticles();
        effects.initField(*field, {{"glow", "glow"}}, ParticleEffects::Pool::AsLearned);
        EXPECT_EQ(ParticleOptimizer::storedCounts().at("glow"), stored);
    }
}

TEST_F(Particles, a_damaged_preset_names_itself) {
    EXPECT_THROW(effects.readPresets(rt::parseJson(R"({"names": []})")), rt::LoadError);
    // A preset that builds on an unknown one is refused on reading, not when it is first used.
    EXPECT_THROW(preset(R"({"like": "nothing"})"), rt::LoadError);
}

TEST_F(Particles, a_celebration_removes_itself) {
    struct Confetti : BaseParticleEffect {
        Confetti() : BaseParticleEffect(6, {}) {}
        void createParticles() override {
            BaseParticleEffect::createParticles();
            Singleton::particleEffects().confettiEffect(field());
        }
        using BaseParticleEffect::field;
    };
    // A weak reference, because a strong one would keep the effect alive and hide whether it lets
    // go of itself.
    const rt::Weak<Confetti> confetti = ground.stage().add<Confetti>();
    confetti.get()->runParticles();
    ground.stage().add<ParticleCreator>().executePresetEffects();
    ground.wait(1.8);
    EXPECT_GT(confetti.get()->field().particles().size(), 200u);
    // Brings the time to 6.1 seconds, just past the 6 given to the constructor.
    ground.wait(4.3);
    EXPECT_FALSE(confetti);
}

}  // namespace
