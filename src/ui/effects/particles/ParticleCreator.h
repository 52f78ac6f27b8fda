#pragma once
#include "ui/effects/particles/ParticleField.h"

namespace game {

// A source of sparkles, which can also burst. Place it in the middle of what it decorates.
class ParticleCreator : public rt::Container {
public:
    static constexpr rt::Name EXPLODE_KEYS[] = {
        "postGameStarBeam1", "postGameStarBeam2", "postGameStarBeam3",    "postGameStarBeam4",
        "postGameStarRing1", "postGameStarRing2", "postGameStarParticles"};
    static constexpr rt::Name PARTICLE_TEXTURES[] = {
        "endLevelScoreOrange", "starPostGame",         "star_white", "star_yellow_p",
        "radial_white_01",     "radial_white_fade_02", "sparkle1",   "sys_particle_2"};

    void initParticles();
    void executePresetEffects();

private:
    ParticleField* _field = nullptr;
};

}  // namespace game
