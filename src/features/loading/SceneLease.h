#pragma once
#include "services/assets/BaseAssetLoader.h"

namespace game {

// Keeps some scenes loaded for as long as the lease lives. Leases may overlap: a scene is freed with the last
// of them, and never if it was loaded before the first.
class SceneLease : public rt::Object {
public:
    explicit SceneLease(Scenes scenes) : _scenes(std::move(scenes)) {}

    void whenLoaded(rt::Action);  // at once if they are there; never after the lease has ended
    static rt::Ref<SceneLease> loadedAtOnce(const Scenes&);

    // The leased scenes that a screen must not free when it frees all others. The scenes in `wanted` belong
    // to the screen from then on.
    static Scenes heldBeside(const Scenes& wanted);

private:
    class Counts;
    void build() override;
    void ending() override;

    Scenes _scenes;
    rt::Weak<Counts> _counts;
    rt::Weak<BaseAssetLoader> _loader;
};

}  // namespace game
