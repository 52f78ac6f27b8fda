#pragma once

#include "runtime/display/Container.h"

namespace game {

class ParticleField;

// The stars of a won level: they spin out of the level's button, rest in a row, and dive into the counter.
// This layer is drawn behind that button, and lives as long as the button's parent.
class DioramaFlyingAnimations : public rt::Container {
public:
    using Destination = std::function<rt::Point()>;  // in the parent's space; called when a star dives

    DioramaFlyingAnimations(rt::DisplayObject& start, Destination destination, ParticleField& field)
        : _start(start), _destination(std::move(destination)), _field(field) {}

    void makeAnimations();

private:
    void build() override;
    void fly(rt::Point rest, double delay);
    void land(rt::DisplayObject& star);

    rt::DisplayObject& _start;
    Destination _destination;
    ParticleField& _field;
};

}  // namespace game
