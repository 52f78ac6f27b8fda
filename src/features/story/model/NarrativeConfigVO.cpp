#include "features/story/model/NarrativeConfigVO.h"

namespace game {
namespace {

// The part of "FeaturesConfig" that the story reads.
struct StoryFeature {
    NarrativeSettings narrative;

    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"narrative", &StoryFeature::narrative}};
        return list;
    }
};

}  // namespace

Config<NarrativeConfigVO> NarrativeConfigVO::get() {
    return BootstrapConfig::getConfig<NarrativeConfigVO>(ConfigsNames::NARRATIVE_CONFIG);
}

const rt::FieldList& NarrativeConfigVO::fields() {
    static const rt::FieldList list{{"seasons", &NarrativeConfigVO::seasons}};
    return list;
}

Config<SeasonalNarrativeConfigVO> SeasonalNarrativeConfigVO::get() {
    return BootstrapConfig::getConfig<SeasonalNarrativeConfigVO>(ConfigsNames::SEASONAL_NARRATIVE_CONFIG);
}

const rt::FieldList& SeasonalNarrativeConfigVO::fields() {
    static const rt::FieldList list{{"seasons", &SeasonalNarrativeConfigVO::seasonalSeasons}};
    return list;
}

NarrativeSettings NarrativeSettings::get() {
    return BootstrapConfig::getConfig<StoryFeature>(ConfigsNames::FEATURES_CONFIG)->narrative;
}

const rt::FieldList& NarrativeSettings::fields() {
    using S = NarrativeSettings;
    static const rt::FieldList list{
        {"enabled", &S::enabled},
        {"minLevel", &S::minLevel},
        {"seasonalMinLevel", &S::seasonalMinLevel},
        {"defaultSeasonId", &S::defaultSeasonId},
        {"kibanaResetLog", &S::kibanaResetLog},
        {"episodeIntroTime", &S::episodeIntroTime},
        {"newContent", &S::newContent},
        {"pearlByLevel", &S::pearlByLevel},
        {"startWithPearlsAmount", &S::startWithPearlsAmount},
        {"giveRewardsFromFirstLevel", &S::giveRewardsFromFirstLevel},
        {"notEnoughtPearlsWithoutBuyButton", &S::notEnoughtPearlsWithoutBuyButton},
        {"seasonalTokenEnabled", &S::seasonalTokenEnabled},
        {"seasonalTokenObjects", &S::seasonalTokenObjects},
        {"percentageOfTokensInBoard", &S::percentageOfTokensInBoard},
        {"maxAmountOfTokensPerLevel", &S::maxAmountOfTokensPerLevel},
        {"seasonalQuestRefreshCurrencyType", &S::seasonalQuestRefreshCurrencyType}};
    return list;
}

}  // namespace game
