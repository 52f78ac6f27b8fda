#include "features/quests/QuestVO.h"

#include <cmath>

namespace game {

std::optional<double> QuestVO::completionRate() const {
    using namespace QuestDifficulty;
    if (!comprate.empty() && comprate != "-") {
        const double rate = rt::textToNumber(Text(comprate).substr(0, comprate.size() - 1));
        return std::isnan(rate) ? std::nullopt : std::optional(rate);
    }
    constexpr std::pair<Text, double> DEFAULT_RATES[] = {{DIFF_EASY, 60}, {DIFF_MED, 25}, {DIFF_HARD, 10}};
    for (const auto& [known, rate] : DEFAULT_RATES)
        if (known == difficulty) return rate;
    return std::nullopt;
}

const rt::FieldList& QuestVO::fields() {
    static const rt::FieldList list{{"id", &QuestVO::id},
                                    {"postreq_id", &QuestVO::postreq_id},
                                    {"name", &QuestVO::name},
                                    {"description", &QuestVO::description},
                                    {"quest_type", &QuestVO::quest_type},
                                    {"difficulty", &QuestVO::difficulty},
                                    {"target", &QuestVO::target},
                                    {"quantity", &QuestVO::quantity},
                                    {"episode_num", &QuestVO::episode_num},
                                    {"min_level", &QuestVO::min_level},
                                    {"loot_id", &QuestVO::loot_id},
                                    {"active", &QuestVO::active},
                                    {"progression", &QuestVO::progression},
                                    {"ftue", &QuestVO::ftue},
                                    {"comprate", &QuestVO::comprate},
                                    {"eoc", &QuestVO::eoc},
                                    {"forEvent", &QuestVO::forEvent},
                                    {"mapOnly", &QuestVO::mapOnly},
                                    {"miniMapRestricted", &QuestVO::miniMapRestricted},
                                    {"weight", &QuestVO::weight},
                                    {"boosterBonusType", &QuestVO::boosterBonusType},
                                    {"boosterBonusAmount", &QuestVO::boosterBonusAmount},
                                    {"boosterBonusThreshold", &QuestVO::boosterBonusThreshold},
                                    {"boosterBonusPrice", &QuestVO::boosterBonusPrice},
                                    {"boosterBonusCurrency", &QuestVO::boosterBonusCurrency},
                                    {"boosterBonusTimeAd", &QuestVO::boosterBonusTimeAd},
                                    {"boosterBonusTimePurchase", &QuestVO::boosterBonusTimePurchase},
                                    {"method", &QuestVO::method}};
    return list;
}

const rt::FieldList& GenericQuestConfig::fields() {
    static const rt::FieldList list{{"ab", &GenericQuestConfig::ab},
                                    {"definitions", &GenericQuestConfig::definitions}};
    return list;
}

Config<QuestConfigVO> QuestConfigVO::get() {
    return BootstrapConfig::getConfig<QuestConfigVO>(ConfigsNames::QUESTS_CONFIG);
}

Config<QuestConfigVO2> QuestConfigVO2::get() {
    return BootstrapConfig::getConfig<QuestConfigVO2>(ConfigsNames::QUESTS_CONFIG_V2);
}

}  // namespace game
