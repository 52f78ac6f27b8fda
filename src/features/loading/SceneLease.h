#pragma once
#include "services/assets/BaseAssetLoader.h"

namespace game {

// Keeps some scenes loaded for as long as somebody holds it. Leases may overlap: a scene goes with the last
// of them, and never if it was there before the first.
class SceneLease : public rt::Object {
public:
    explicit SceneLease(Scenes scenes) : _scenes(std::move(scenes)) {}

    void whenLoaded(rt::Action);  // at once if they are there; never after the lease has ended
    static rt::Ref<SceneLease> loadedAtOnce(const Scenes&);

    // What a screen must spare that frees all other scenes. Those that it wants itself are its own from then
    // on.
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
