#include "features/heist/play/HeistArmatureTypes.h"

#include "features/heist/HeistManager.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {

static std::string getHeistArmatureName(const HeistManager& heist, std::string_view type) {
    const std::string name = heist.armatureOf(type);
    return Singleton::skeletonAnimationManager().getArmature(name)
               ? name
               : heist.heistConfigVO()->heistArmatureDefault.get(type);
}

rt::Ref<rt::Armature> makeHeistArmature(const HeistManager& heist, std::string_view type) {
    return Singleton::skeletonAnimationManager().createArmatureOrStandIn(getHeistArmatureName(heist, type));
}

}  // namespace game
