// The configuration of the race (content/config/race). Durations are milliseconds, except in AnimParams;
// `startTime` and `endTime` are milliseconds since 1970.
#pragma once
#include "features/events/race/ProgressionStrategy.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct RaceEventConfigVO {
    struct Layouts {
        std::string mainPopup, startRacePopup, introPopup, eventFinishedPopup, podiumPopup;
        static const rt::FieldList& fields();
    };
    struct AnimParams {  // seconds
        double playerAnimProgressDuration = 0, botAnimProgressDuration = 0;
        double delayedCallsDuration = 0;  // until the player may continue; must be the longest of the three
        static const rt::FieldList& fields();
    };

    bool enabled = false;
    std::vector<std::string> assets;     // scenes
    std::vector<std::string> dlcAssets;  // without these atlases the race does not start
    Layouts layouts;
    std::vector<std::string> avatars;
    std::string hiddenAvatarAsset;  // shown for the rivals before the start
    double startPopupChance = 0;    // chance at each arrival at home; 1 until the popup has opened once
    AnimParams animParams;
    std::optional<double> maxOvertime;   // how long a race may continue after the event's end
    bool startRaceImprovements = false;  // the player starts each race in the main popup

    static Config<RaceEventConfigVO> get();
    static const rt::FieldList& fields();
};

struct RaceEventInstanceVO {
    int id = 0;
    double startTime = 0, endTime = 0;  // `endTime` is exclusive
    int minLevel = 0;                   // the player must have unlocked it
    int amountOfLevels = 0;             // number of levels to the finish

    // Without a server the race practically never ends, so it has no countdown.
    bool countsDown(double now) const { return endTime - now < 365 * 86'400'000.0; }

    static const rt::FieldList& fields();
};

struct RaceEventLiveConfigVO {
    std::vector<RaceEventInstanceVO> instances;

    static Config<RaceEventLiveConfigVO> get();

    // For developers. Their changes are lost when the server next changes the document.
    static void edit(const std::function<void(std::vector<RaceEventInstanceVO>&)>& change);
    static void endInstanceAt(int id, double time);

    static const rt::FieldList& fields();
};

struct RaceEventStreakModifierVO {
    int minStreak = 0, maxStreak = 0;  // a range of difficulty tiers, which may be negative
    int modifier = 0;                  // added to the time that each bot needs

    static const rt::FieldList& fields();
};

struct RaceEventBotRangeVO {
    struct Bot {
        double duration = 0, randomnessRadius = 0;
        std::string progressStrategy;  // or "random"
        static const rt::FieldList& fields();
    };
    int minLevel = 0, maxLevel = 0;  // minLevel -1: the last released level; maxLevel -1: no limit
    std::vector<RaceEventStreakModifierVO> streakModifiers;
    std::vector<Bot> bots;

    static const rt::FieldList& fields();
};

struct RaceEventBotsConfigVO {
    std::vector<RaceEventBotRangeVO> botRanges;  // the first range is also for players who fit in none

    static Config<RaceEventBotsConfigVO> get();
    static const rt::FieldList& fields();
};

Config<RaceEventProgressionStrategyVO> raceStrategies();

struct RaceEventStreakRewardsVO {
    int minStreak = 0, maxStreak = 0;              // races won in a row before this one; -1: no limit
    std::map<std::string, rt::Value> byPositions;  // "1" is the winner

    static const rt::FieldList& fields();
};

struct RaceEventRewardsConfigVO {
    std::vector<RaceEventStreakRewardsVO> rewards;

    static Config<RaceEventRewardsConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
