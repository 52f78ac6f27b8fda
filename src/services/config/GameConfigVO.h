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
    int maxEmbeddedEpisode = 0;  // the number of worlds in the package
    int maxOTAEpisodes = 0;      // the last world that can be downloaded
    double doubleRainbowAnimationLockDelay = std::numeric_limits<double>::quiet_NaN();  // seconds
    rt::OrderedMap<CurrencyCap> caps;        // limits of balances, by currency
    rt::OrderedMap<CurrencyCap> visualCaps;  // limits of displayed balances

    // `applyTo` copies these only if they are positive or true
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

    // `applyTo` always copies these
    bool pushNotesAskOnLoad = false;
    bool allowIntroSkip = false;
    std::string branch_build;
    std::string last_hash_commit;

    void applyTo(GameConfig&) const;
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game
