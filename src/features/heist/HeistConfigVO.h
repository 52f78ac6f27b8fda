#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/display/Geometry.h"
#include "services/config/BootstrapConfig.h"

namespace game {

// A period in which the doors hold other rewards. Both times are exclusive.
struct HeistSpecialMoment {
    double startTime = 0, endTime = 0;                            // milliseconds since 1970
    std::string table;                                            // replaces the season's table of floors
    std::optional<int> vossbergPercentage;                        // replaces the usual chance of the trap
    std::string specialMomentText, specialMomentDescriptionText;  // text keys

    static const rt::FieldList& fields();
};

// The document "HeistConfig". A floor is a vault; floors are numbered from 1.
struct HeistConfigVO {
    static constexpr std::string_view REWARD_SYSTEM_RANDOM = "random", REWARD_SYSTEM_FIXED = "fixed";
    using Floors = std::vector<int>;
    using Names = std::vector<std::string>;
    using ByRole = rt::OrderedMap<std::string>;

    struct NumberColors {
        rt::Color currentVault = 0xffffff, unCurrentVault = 0xffffff, goldenVault = 0xffffff;
        static const rt::FieldList& fields();
    };
    // With the reward system "fixed", the chance of the trap is the sum of those percentages that apply.
    struct TrapChance {
        int baseChance = 0;
        int distanceFromLastGoldenVault = 0;  // for each floor since the last golden vault
        int enoughCoinsToKeepPlaying = 0;
        int lostLastVault = 0;
        int previousHeistLostInSameVault = 0;
        int isPayer = 0;
        int keepPlayingButtonPressed = 0;  // for each time that the player paid to play on in this run
        static const rt::FieldList& fields();
    };

    // ---- who may go, and for what ----
    bool active = false;
    int levelGate = 0;
    rt::Milliseconds freeHeistResetTime = 0;        // from one free run to the next
    rt::Milliseconds freeHeistNotificationCap = 0;  // the phone reminds of an unused free run after this time
    int entryEquipmentCost = 0;                     // bags
    Names equipmentBundles;                         // the bags that HeistEquipmentStore sells, from the top

    // ---- the cellar ----
    int maxVaults = 0, maxDoors = 0;
    Floors goldenVaults;       // ascending; "HeistEventsConfig" marks the same floors
    Floors avoidVossberg;      // floors on which the picked door never has the trap
    std::string rewardSystem;  // "random" or "fixed"
    TrapChance fixedRewardSystemVossbergPercentage;
    rt::Value filters;  // reward -> when it may lie behind a door; see HeistFilter.h
    std::vector<HeistSpecialMoment> specialMoments;

    // ---- playing on after the trap ----
    std::string keepPlayingTierType;
    Names keepPlayingTiers, keepPlayingTiersPayer;              // the prices, in order
    int keepPlayingRecharge = 0, keepPlayingRechargePayer = 0;  // the price rises by this after the last tier

    // ---- the looks of the heist ----
    int floorDisplayed = 0;       // how many blank plates follow the last floor's plate
    double animationSpeedUp = 1;  // autoplay multiplies all durations by this; 0.5 is twice as fast
    NumberColors numberColors;
    std::string heistSkin;                           // used once it is downloaded
    ByRole heistArmatureDefault, heistArmatureSkin;  // "vaultDoor" -> a rig
    ByRole heistLayoutSkin;                          // "playPopup" -> a layout
    bool showSeasonCoverOnMap = false;               // shown on arrival at home, not at the badge's first tap
    std::string seasonalDescriptionKey;
    ByRole hints;                        // "firstTime" -> the key of a text
    double randomTooltipPercentage = 0;  // 0 to 1: the chance that a hint about golden vaults is repeated
    double tooltipDuration = 4;          // seconds

    static Config<HeistConfigVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game
