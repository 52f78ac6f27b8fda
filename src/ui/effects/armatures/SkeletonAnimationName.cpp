#include "ui/effects/armatures/SkeletonAnimationName.h"

#include <algorithm>
#include <string>

namespace game::SkeletonAnimationName {
namespace {

constexpr std::string_view FRONT_SUFFIX = "_front";
constexpr std::string_view ACTOR_PREFIX = "actor_";   // the characters as actors in the story
constexpr std::string_view BOAT_PREFIX = "raceBoat";  // one for each lane of the regatta

constexpr rt::Name OTHER_LOADABLE[] = {BIBBO_DANCE,
                                       TARVOLD_DANCE,
                                       VESSA_WIN,
                                       RASKO_WIN,
                                       DISCOBALL,
                                       VERTICAL_BOOSTER,
                                       HORIZONTAL_BOOSTER,
                                       SINGLE_BOOSTER,
                                       VERTICAL_BOOSTER_XMAS,
                                       HORIZONTAL_BOOSTER_XMAS,
                                       SINGLE_BOOSTER_XMAS,
                                       HALLOWEEN_HORIZONTAL_BOOSTER,
                                       OOM_RASKO,
                                       OOM_ZIVUZODEDU,
                                       OOM_ZIVUZODEDU_CRATE,
                                       AYS_ZIVUZODEDU,
                                       VAULT_DOOR,
                                       VAULT_DOOR_GOLD,
                                       IN_DOORS_VAULT,
                                       IN_DOORS_VAULT_GOLD,
                                       IN_DOOR_VOSSBERG,
                                       WOOD_PLANK_ANIM,
                                       VOSSBERG_HEIST_KEEP_PLAYING,
                                       VAULT_DOOR_HALLOWEEN,
                                       VAULT_DOOR_GOLD_HALLOWEEN,
                                       VAULT_DOOR_XMAS,
                                       VAULT_DOOR_GOLD_XMAS,
                                       VAULT_DOOR_WINTER,
                                       VAULT_DOOR_GOLD_WINTER,
                                       IN_DOOR_REAPER,
                                       REAPER_HEIST_KEEP_PLAYING,
                                       ALL_GLASSES,
                                       PATH_MODE_GENERATOR,
                                       KRZD_SIGN,
                                       BOSS_TEBBIN,
                                       BOSS_OSTRICH,
                                       BOSS_VOSSBERG,
                                       BOSS_REAPER,
                                       VESSAS_SAVINGS_BADGE,
                                       STICKER_PACK,
                                       STICKER_PACK_EXTRA,
                                       STICKER_PACK_MYSTERY,
                                       STICKER_PACK_SUPER_MYSTERY,
                                       STICKER_PACK_ULTRA_MYSTERY};

bool isAmong(const auto& names, std::string_view wanted) {
    return std::ranges::any_of(names, [wanted](std::string_view name) { return name == wanted; });
}

}  // namespace

rt::Name frontOf(std::string_view character) {
    return rt::Name::of(std::string(character).append(FRONT_SUFFIX));
}

bool isLoadable(std::string_view armature) {
    if (isAmong(OTHER_LOADABLE, armature) || armature.starts_with(ACTOR_PREFIX) ||
        armature.starts_with(BOAT_PREFIX))
        return true;
    if (armature.ends_with(FRONT_SUFFIX)) armature.remove_suffix(FRONT_SUFFIX.size());
    return isAmong(CHARACTER_RIGS, armature);
}

bool isMapSkeleton(std::string_view name) {
    return std::ranges::any_of(UNIVERSAL_MAP_SKELETONS, [name](const MapSkeleton& entry) {
        return std::string_view(entry.skeleton) == name;
    });
}

}  // namespace game::SkeletonAnimationName
