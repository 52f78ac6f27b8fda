#include "ui/effects/particles/ParticleCommons.h"

#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

ParticleCommons& ParticleCommons::instance() {
    return Singleton::servicesManager().getService<ParticleCommons>();
}

void ParticleCommons::add(rt::Name key, rt::Name textureName) {
    if (_keyTable.try_emplace(key, keyCount()).second) _keys.push_back({textureName, {}});
}

int ParticleCommons::keyIndex(rt::Name key) const {
    const auto found = _keyTable.find(key);
    return found == _keyTable.end() ? -1 : found->second;
}

const rt::Texture& ParticleCommons::fetchTexture(int index) {
    Key& key = _keys[index];
    if (!key.texture) key.texture = Singleton::assetManager().getTexture(key.textureName);
    return key.texture;
}

void ParticleCommons::countStep(float seconds) {
    constexpr float FULL_RATE = 60;
    fps = 0.2f / seconds + 0.8f * fps;
    if (forceSpawn) return;
    spawnRatio = std::pow(std::min(1.f, fps / FULL_RATE), (FULL_RATE - fps) / 12) * spawnRatioLimiter;
}

}  // namespace game
