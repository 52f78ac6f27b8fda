#pragma once
#include "services/assets/BaseAssetLoader.h"

namespace game {

// Keeps some scenes loaded for as long as the lease lives. Leases may overlap: a scene is freed when its last
// lease ends, but never if it was already loaded before its first lease.
class SceneLease : public rt::Object {
public:
    explicit SceneLease(Scenes scenes) : _scenes(std::move(scenes)) {}

    void whenLoaded(rt::Action);  // at once if the scenes are loaded; never after the lease has ended
    static rt::Ref<SceneLease> loadedAtOnce(const Scenes&);

    // For a screen that loads the scenes in `wanted` and frees all others. Returns all leased scenes, which
    // the screen must not free. Leased scenes that are also in `wanted` stay loaded after their lease has
    // ended, because the screen needs them too.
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
