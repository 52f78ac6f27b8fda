#pragma once
#include "runtime/rig/Armature.h"

#include <map>

namespace rt {

// Holds skeletons and their atlases by name, and builds armatures from them. An armature keeps what it needs,
// so it is always safe to remove a skeleton or an atlas.
class ArmatureFactory {
public:
    void addSkeletonData(const std::string& name, SkeletonData);
    void addTextureAtlas(const std::string& name, TextureSource);
    void remove(std::string_view name);  // removes the skeleton and the atlas of that name

    bool hasSkeletonData(std::string_view name) const { return _skeletons.contains(name); }
    bool hasTextureAtlas(std::string_view name) const { return _atlases.contains(name); }

    // Null unless both skeleton and atlas were added. If `skeleton` is empty, any skeleton that has the
    // armature is used.
    Ref<Armature> buildArmature(std::string_view armature, std::string_view skeleton = {}) const;

private:
    std::map<std::string, std::shared_ptr<const SkeletonData>, std::less<>> _skeletons;
    std::map<std::string, TextureSource, std::less<>> _atlases;
};

}  // namespace rt
