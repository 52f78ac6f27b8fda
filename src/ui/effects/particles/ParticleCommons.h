#pragma once
#include "data/Random.h"
#include "runtime/core/Object.h"
#include "runtime/paint/Texture.h"

#include <unordered_map>
#include <vector>

namespace game {

// What all particle fields share: the texture keys, and the spawn rate.
class ParticleCommons : public rt::Object {
public:
    static constexpr rt::Name NAME = "ParticleCommons";
    static constexpr float DEFAULT_LIMITER = 0.8f;
    static ParticleCommons& instance();

    void add(rt::Name key, rt::Name textureName);  // a key keeps its first texture
    int keyIndex(rt::Name key) const;              // -1 for an unknown key
    int keyCount() const { return int(_keys.size()); }
    rt::Name textureName(int index) const { return _keys[index].textureName; }
    // Loads the texture on first use, so a key may be registered before its scene is loaded.
    const rt::Texture& fetchTexture(int index);
    const rt::Texture& texture(int index) const { return _keys[index].texture; }

    void countStep(float seconds);  // the longer the step, the lower the spawn rate

    float fps = 0;
    float spawnRatio = 1;
    float spawnRatioLimiter = DEFAULT_LIMITER;
    bool forceSpawn = false;  // keeps spawnRatio fixed
    rt::Random random{1};     // a separate generator, so particles never change the game's random results

private:
    struct Key {
        rt::Name textureName;
        rt::Texture texture;
    };

    std::unordered_map<rt::Name, int> _keyTable;
    std::vector<Key> _keys;
};

}  // namespace game
