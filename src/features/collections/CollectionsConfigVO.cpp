#include "features/collections/CollectionsConfigVO.h"
#include "services/player/User.h"

namespace game {

bool CollectionsConfigVO::areUnlocked() {
    return Singleton::user().unlockedLevelId() >= get()->minLevel;
}

Config<CollectionsConfigVO> CollectionsConfigVO::get() {
    return BootstrapConfig::getConfig<CollectionsConfigVO>(ConfigsNames::COLLECTIONS_CONFIG);
}

const rt::FieldList& CollectionsConfigVO::PitySystem::fields() {
    using P = CollectionsConfigVO::PitySystem;
    static const rt::FieldList list{{"enabled", &P::enabled}, {"duplicatedAmount", &P::duplicatedAmount}};
    return list;
}

const rt::FieldList& CollectionsConfigVO::fields() {
    using C = CollectionsConfigVO;
    static const rt::FieldList list{
        {"ab", &C::ab},
        {"collectionsEnabled", &C::collectionsEnabled},
        {"minLevel", &C::minLevel},
        {"collectionsLoadAmount", &C::collectionsLoadAmount},
        {"duplicate_meter_max", &C::duplicate_meter_max},
        {"duplicate_value_common", &C::duplicate_value_common},
        {"duplicate_value_uncommon", &C::duplicate_value_uncommon},
        {"duplicate_value_rare", &C::duplicate_value_rare},
        {"reg_common_rate", &C::reg_common_rate},
        {"reg_uncommon_rate", &C::reg_uncommon_rate},
        {"reg_rare_rate", &C::reg_rare_rate},
        {"plus_common_rate", &C::plus_common_rate},
        {"plus_uncommon_rate", &C::plus_uncommon_rate},
        {"plus_rare_rate", &C::plus_rare_rate},
        {"dupe_common_rate", &C::dupe_common_rate},
        {"dupe_uncommon_rate", &C::dupe_uncommon_rate},
        {"dupe_rare_rate", &C::dupe_rare_rate},
        {"components_to_award", &C::components_to_award},
        {"tutorialBox", &C::tutorialBox},
        {"non_random_collectibles", &C::non_random_collectibles},
        {"pitySystem", &C::pitySystem},
        {"basic_mysterybox_cost", &C::basic_mysterybox_cost},
        {"plus_mysterybox_cost", &C::plus_mysterybox_cost},
        {"components_to_award_from_duplicate", &C::components_to_award_from_duplicate},
        {"questsActive", &C::questsActive},
        {"questV2", &C::questV2},
        {"questTimer", &C::questTimer},
        {"quest_extend_time", &C::quest_extend_time},
        {"quest_extend_time_videoAd", &C::quest_extend_time_videoAd},
        {"quests_extend_cost", &C::quests_extend_cost},
        {"quest_extension_store_object", &C::quest_extension_store_object},
        {"quests_ordered", &C::quests_ordered},
        {"max_quests_per_expiration_time", &C::max_quests_per_expiration_time},
        {"lowLevelQuestCap", &C::lowLevelQuestCap},
        {"hard_fail_limit", &C::hard_fail_limit},
        {"medium_fail_limit", &C::medium_fail_limit}};
    return list;
}

}  // namespace game
