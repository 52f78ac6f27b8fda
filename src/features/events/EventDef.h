#pragma once
#include "features/events/EventModules.h"
#include "features/events/UserEventProgressVO.h"

namespace game {

// How an event dresses one of the popups.
struct EventPopupDef {
    static constexpr std::string_view CALENDAR = "calendar";

    std::string id;
    std::string layout, hard_event_layout;     // within the event's own flow
    std::string nonevent_layout, hard_layout;  // outside it
    std::string compositeImageLayout, backgroundImage, image;
    std::vector<std::string> images, texts;
    std::string bannerText, message, message2, message3, buttonKey;

    static const rt::FieldList& fields();
};

// One live event: its schedule, its art, and the modules that give it its rules.
struct EventDef {
    struct Team {
        std::string icon;
        rt::Value color;
        std::string preGame, winGame, teamHook;
        static const rt::FieldList& fields();
    };

    static EventDef from(const rt::Value& entry);
    void fromJSONObject(const rt::Value& entry);  // what is false, zero or empty there leaves its field alone

    UserEventProgressVO progress() const { return UserEventProgressVO::of(id); }
    const std::vector<EventGoalDef>& getGoals() const;
    const EventGoalDef* getGoal(std::string_view goalId) const;
    const std::vector<RewardDef>* getRewardDefs(std::string_view goalId) const;
    bool goalConditionMet(const EventGoalDef&) const;  // only for an element of getGoals, not for a copy
    bool rewardConditionMet(const RewardDef&) const;
    bool hasUnclaimedRewards() const;

    std::optional<EventPopupDef> getPopup(std::string_view key) const;
    std::string getClass(std::string_view key) const;  // a name for PopupClasses; empty if it gives none

    bool isLevelValid(int levelId, std::string_view currentFlow) const;
    bool onLevelWin(int /*levelId*/, std::string_view /*flow*/) const { return false; }
    bool isInCooldown(double now) const { return cooldownTime > 0 && cooldownTime <= now && now < endTime; }
    bool isPaidWithKeys() const { return minimap && minimap->currency != "life"; }
    bool isHardNode(int levelId) const;  // the level of the goal that its map marks as hard
    rt::Value getTrackingData() const { return rt::Value::object(); }  // no kind has a tracker
    const rt::Value& getQuestObject() const;                           // absent if it has none

    static const rt::FieldList& fields();

    std::string id;
    std::string defaultConfigId;  // the template that completed its entry
    std::string type;
    std::string subtype;
    int priority = 0;
    bool enabled = false;
    bool expired = false;
    bool expirable = false;
    double startTime = 0;  // times are milliseconds since 1970
    double endTime = 0;
    double cooldownTime = 0;
    double intervalTime = 0;
    int minLevel = -1;
    int maxLevel = -1;
    std::string minVersion;
    std::string title;  // a text key
    std::string badgeImage;
    std::string noticeImageLg;
    std::string backgroundImage;
    std::string playIcon;
    std::string timerImage;
    std::string dayText;
    std::string startVignette;
    std::string midVignette;
    std::string endVignette;
    bool countsWinstreak = true;  // its own levels get the streak's boosters too
    std::string truckArmature;
    rt::Value dynamicTuning;
    bool DTE = false;  // its wins are reported to the tuning
    bool forComposite = false;
    bool questBoostEnabled = false;
    std::vector<std::string> achievementRewardsIds;
    std::vector<std::string> assetsToCheck;
    std::vector<std::string> particlesAssets;
    rt::Value popups;  // see getPopup
    std::vector<std::string> dlcPackageName;
    std::vector<std::string> armaturePackage;
    std::vector<std::string> levelFiles;
    std::vector<Team> groups;
    rt::Value abTest;
    std::vector<std::string> levelsValidation;
    bool isRepeatable = false;

    std::optional<EventMiniMapDef> minimap;
    std::optional<EventWinStreakDef> winstreak;
    std::optional<EventTerritoryDef> territory;
    std::optional<EventFakePvpDef> fakePvp;
    std::optional<EventLogInDef> login;
    std::optional<EventMysteryBoxDef> mysterybox;
    std::optional<EventEocDef> eoc;
    std::optional<EventPointCollectorDef> pointCollector;
    std::optional<EventCompositeDef> composite;
    std::optional<EventPvpModule> pvp;
    std::optional<EventTvtModule> tvt;
    std::optional<EventCollectionModule> collection;
    std::optional<EventCollectionModule> secondaryCollection;
    std::optional<EventLeaderboardModule> leaderboard;
    std::optional<EventRoundsModule> roundsModule;
    std::optional<PreEventDef> preEvent;
};

}  // namespace game
