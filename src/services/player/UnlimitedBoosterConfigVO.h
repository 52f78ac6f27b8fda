#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct UnlimitedBoosterConfigVO {
    // Replaces the booster in the rewards of players who have not unlocked it yet.
    struct ReplaceReward {
        std::string reward_type;
        int quantity = 0;
        double weight = 0;
        std::string replacement;
        static const rt::FieldList& fields();
    };
    struct Booster {
        std::string name;
        std::string asset;
        double cap = 0;  // the longest remaining time, in milliseconds; 0: no limit
        ReplaceReward replaceReward;
        static const rt::FieldList& fields();
    };
    struct Boosters {
        bool active = false;
        int level_gate = 0;
        rt::OrderedMap<Booster> type;  // by "unlimited_extra_moves", "unlimited_rainbow", ...
        static const rt::FieldList& fields();
    };

    rt::Value ab;
    Boosters unlimited_boosters;

    static Config<UnlimitedBoosterConfigVO> get();
    // True if the player may have these boosters; see features/level/boosters/UnlimitedBoosterManager.cpp.
    static bool levelGatePassed();
    static const rt::FieldList& fields();
};

}  // namespace game
