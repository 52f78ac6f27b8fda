#pragma once
#include "features/story/model/NarrativeSeason.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct NarrativeConfigVO {
    std::vector<NarrativeSeason> seasons;

    static Config<NarrativeConfigVO> get();
    static const rt::FieldList& fields();
};

struct SeasonalNarrativeConfigVO {
    std::vector<SeasonalNarrative> seasonalSeasons;

    static Config<SeasonalNarrativeConfigVO> get();
    static const rt::FieldList& fields();
};

// The member "narrative" of "FeaturesConfig".
struct NarrativeSettings {
    bool enabled = false;
    int minLevel = 0, seasonalMinLevel = 0;
    int defaultSeasonId = 1;
    bool kibanaResetLog = false;
    double episodeIntroTime = 4;  // seconds for which a title card is shown
    rt::Value newContent;         // {title, description}: text keys

    int pearlByLevel = 0, startWithPearlsAmount = 0;
    bool giveRewardsFromFirstLevel = false;
    bool notEnoughtPearlsWithoutBuyButton = false;

    bool seasonalTokenEnabled = false;
    std::vector<rt::Name> seasonalTokenObjects;
    double percentageOfTokensInBoard = 0;  // 0 to 1
    int maxAmountOfTokensPerLevel = -1;    // -1: no limit
    std::string seasonalQuestRefreshCurrencyType = "coins";

    static NarrativeSettings get();
    static const rt::FieldList& fields();
};

}  // namespace game
