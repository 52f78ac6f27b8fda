#include "features/social/avatars/AvatarsConfigVO.h"

#include <algorithm>

namespace game {

const rt::FieldList& AvatarDef::fields() {
    using Def = AvatarDef;
    static const rt::FieldList list{{"id", &Def::avatarId},
                                    {"name", &Def::avatarName},
                                    {"asset", &Def::avatarAsset},
                                    {"goaltype", &Def::goalType},
                                    {"requiredgoalamount", &Def::requiredGoalAmount},
                                    {"data", &Def::data},
                                    {"enabled", &Def::enabled},
                                    {"textname", &Def::textName},
                                    {"texttooltip", &Def::textDescription}};
    return list;
}

const AvatarDef* AvatarsConfigVO::find(std::string_view avatarId) const {
    const auto found = std::ranges::find(avatars, avatarId, &AvatarDef::avatarId);
    return found == avatars.end() ? nullptr : &*found;
}

const AvatarDef* AvatarsConfigVO::at(int id) const {
    const auto found = std::ranges::find(avatars, id, &AvatarDef::id);
    return found == avatars.end() ? nullptr : &*found;
}

Config<AvatarsConfigVO> AvatarsConfigVO::get() {
    return BootstrapConfig::getConfig<AvatarsConfigVO>(ConfigsNames::AVATARS_CONFIG);
}

void AvatarsConfigVO::afterRead(const rt::Value&) {
    for (int place = 0; AvatarDef & avatar : avatars) avatar.id = place++;
    std::erase_if(avatars, [](const AvatarDef& avatar) { return !avatar.enabled; });
}

const rt::FieldList& AvatarsConfigVO::fields() {
    static const rt::FieldList list{{"avatars", &AvatarsConfigVO::avatars}};
    return list;
}

}  // namespace game
