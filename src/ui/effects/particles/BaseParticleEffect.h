#pragma once
#include "ui/effects/particles/ParticleField.h"

namespace game {

// A celebration of a fixed length. Add it to a screen and call runParticles. It removes itself.
class BaseParticleEffect : public rt::Container {
public:
    BaseParticleEffect(double duration, std::vector<rt::Name> textures);

    void runParticles();

protected:
    void build() override;
    virtual void createParticles();  // an override calls this first, then starts its emitters
    ParticleField& field() { return *_field; }

private:
    double _duration;
    std::vector<rt::Name> _textures;
    ParticleField* _field = nullptr;
};

}  // namespace game
