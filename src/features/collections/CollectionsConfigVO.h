#pragma once
#include "services/config/BootstrapConfig.h"

#include <cmath>

namespace game {

// The document "CollectionsConfig": the tuning of boxes and duplicates, and that of the quests.
struct CollectionsConfigVO {
    struct PitySystem {
        bool enabled = false;
        int duplicatedAmount = 0;  // after this many duplicates the next component is a new one
        static const rt::FieldList& fields();
    };

    rt::Value ab;
    bool collectionsEnabled = false;
    int minLevel = 0;  // unlocks the collections and the boxes of components
    int collectionsLoadAmount = 0;
    int duplicate_meter_max = 0;
    int duplicate_value_common = 0, duplicate_value_uncommon = 0, duplicate_value_rare = 0;
    double reg_common_rate = NAN, reg_uncommon_rate = NAN, reg_rare_rate = NAN;
    double plus_common_rate = NAN, plus_uncommon_rate = NAN, plus_rare_rate = NAN;
    double dupe_common_rate = NAN, dupe_uncommon_rate = NAN, dupe_rare_rate = NAN;
    int components_to_award = 0;  // per box; the analytics divide the box's price by it
    std::string tutorialBox;
    std::vector<std::string> non_random_collectibles;
    PitySystem pitySystem;
    int basic_mysterybox_cost = 0, plus_mysterybox_cost = 0, components_to_award_from_duplicate = 0;

    // ---- quests; times are milliseconds ----
    bool questsActive = false;
    bool questV2 = false;
    double questTimer = NAN;
    double quest_extend_time = NAN, quest_extend_time_videoAd = NAN;
    int quests_extend_cost = 0;
    rt::Value quest_extension_store_object;
    bool quests_ordered = false;
    double max_quests_per_expiration_time = NAN;
    double lowLevelQuestCap = NAN;
    int hard_fail_limit = 0, medium_fail_limit = 0;

    static bool areUnlocked();  // for this player
    static Config<CollectionsConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
