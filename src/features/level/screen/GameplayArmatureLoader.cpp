#include "features/level/screen/GameplayArmatureLoader.h"

#include "board/definitions/LevelDef.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ThemeManager.h"
#include "ui/cast/LevelCast.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {

std::vector<rt::Name> GameplayArmatureLoader::getArmaturesForLevel(const LevelDef& level,
                                                                   const LevelCast& cast) {
    using namespace SkeletonAnimationName;
    std::vector<rt::Name> list = cast.armatures();
    std::ranges::copy(getArmaturesForBoosters(level.boosters), std::back_inserter(list));
    list.insert(list.end(), {OOM_RASKO, OOM_ZIVUZODEDU, OOM_ZIVUZODEDU_CRATE, AYS_ZIVUZODEDU});
    return list;
}

std::vector<rt::Name> GameplayArmatureLoader::getArmaturesForBoosters(std::span<const std::string> boosters) {
    std::vector<rt::Name> list;
    for (const std::string& booster : boosters)
        if (const std::string_view armature = Singleton::themeManager().getBoosterArmature(booster);
            !armature.empty())
            list.push_back(rt::Name::of(armature));
    return list;
}

std::optional<std::string> GameplayArmatureLoader::getCharacterNameFromCostume(std::string_view costume) {
    const rt::Value lookup = BootstrapConfig::getConfig(ConfigsNames::COSTUME_LOOKUP);
    for (const auto& [character, costumes] : lookup.members())
        if (std::ranges::count(costumes.elements(), rt::Value(costume))) return character;
    return std::nullopt;
}

}  // namespace game
