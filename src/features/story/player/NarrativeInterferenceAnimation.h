#pragma once
#include "runtime/display/Container.h"

#include <array>

namespace game {

// Strips of scenery that move up and down while the theatre prepares a play.
class NarrativeInterferenceAnimation : public rt::Object {
public:
    using Strips = std::array<rt::DisplayObject*, 7>;  // 1a, 2a, 2b, 3a, 3b, 4a, 4b; not owned
    NarrativeInterferenceAnimation(rt::Container& container, Strips strips)
        : _container(container), _strips(strips) {}

    void playAnimation();
    void removeTweens() { _moving.end(); }

private:
    rt::Container& _container;
    Strips _strips;
    rt::Scope _moving{*this};
};

}  // namespace game
