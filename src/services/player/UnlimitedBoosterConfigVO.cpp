#include "services/player/UnlimitedBoosterConfigVO.h"

namespace game {

Config<UnlimitedBoosterConfigVO> UnlimitedBoosterConfigVO::get() {
    return BootstrapConfig::getConfig<UnlimitedBoosterConfigVO>(ConfigsNames::UNLIMITED_BOOSTERS_CONFIG);
}

const rt::FieldList& UnlimitedBoosterConfigVO::ReplaceReward::fields() {
    static const rt::FieldList list{{"reward_type", &ReplaceReward::reward_type},
                                    {"quantity", &ReplaceReward::quantity},
                                    {"weight", &ReplaceReward::weight},
                                    {"replacement", &ReplaceReward::replacement}};
    return list;
}

const rt::FieldList& UnlimitedBoosterConfigVO::Booster::fields() {
    static const rt::FieldList list{{"name", &Booster::name},
                                    {"asset", &Booster::asset},
                                    {"cap", &Booster::cap},
                                    {"replaceReward", &Booster::replaceReward}};
    return list;
}

const rt::FieldList& UnlimitedBoosterConfigVO::Boosters::fields() {
    static const rt::FieldList list{
        {"active", &Boosters::active}, {"level_gate", &Boosters::level_gate}, {"type", &Boosters::type}};
    return list;
}

const rt::FieldList& UnlimitedBoosterConfigVO::fields() {
    static const rt::FieldList list{{"ab", &UnlimitedBoosterConfigVO::ab},
                                    {"unlimited_boosters", &UnlimitedBoosterConfigVO::unlimited_boosters}};
    return list;
}

}  // namespace game
