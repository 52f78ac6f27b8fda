#include "runtime/rig/ArmatureFactory.h"

namespace rt {

void ArmatureFactory::addSkeletonData(const std::string& name, SkeletonData data) {
    _skeletons[name] = std::make_shared<const SkeletonData>(std::move(data));
}

void ArmatureFactory::addTextureAtlas(const std::string& name, TextureSource atlas) {
    _atlases[name] = std::move(atlas);
}

void ArmatureFactory::remove(std::string_view name) {
    const std::string key(name);
    _skeletons.erase(key);
    _atlases.erase(key);
}

Ref<Armature> ArmatureFactory::buildArmature(std::string_view armature, std::string_view skeleton) const {
    for (const auto& [name, data] : _skeletons) {
        if (!skeleton.empty() && name != skeleton) continue;
        const ArmatureData* found = data->findArmature(armature);
        const auto atlas = _atlases.find(name);
        if (found && atlas != _atlases.end())
            return make<Armature>(std::shared_ptr<const ArmatureData>(data, found), atlas->second);
    }
    return nullptr;
}

}  // namespace rt
