#pragma once
#include "data/Record.h"

#include <limits>

namespace game {

struct GameConfig;

struct CurrencyCap {
    int min = std::numeric_limits<int>::min();
    int max = std::numeric_limits<int>::max();

    static const rt::FieldList& fields();
};

// The document "GameConfig".
struct GameConfigVO {
    rt::Value ab;
    int maxEmbeddedEpisode = 0;  // the worlds in the package
    int maxOTAEpisodes = 0;      // the last world that may come by download
    double doubleRainbowAnimationLockDelay = std::numeric_limits<double>::quiet_NaN();  // seconds
    rt::OrderedMap<CurrencyCap> caps;        // of balances, by currency
    rt::OrderedMap<CurrencyCap> visualCaps;  // of what is shown

    // These reach the game through GameConfig, where 0 or false leaves a setting as it is
    int maxLives = 0;
    int maxLivesReward = 0;
    int lifeReplenishTime = 0;  // seconds
    int initialCoins = 0;
    int fbIncentiveRewardQty = 0;
    int siwaIncentiveRewardQty = 0;
    int collectionsUnlock = 0;
    int fbConnectPopupLevel = 0;
    bool crashlyticsEnabled = false;
    bool exceptionConsoleEnabled = false;
    bool clearEventsUserState = false;
    bool analyticsValidatorEnabled = false;
    bool wrenlightRenderOnBackground = false;

    // These are always copied, even if 0 or false
    bool pushNotesAskOnLoad = false;
    bool allowIntroSkip = false;
    std::string branch_build;
    std::string last_hash_commit;

    void applyTo(GameConfig&) const;
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game
