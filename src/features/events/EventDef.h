#pragma once
#include "features/events/EventTypes.h"
#include "features/events/contests/EventFakePvpDef.h"
#include "features/events/contests/EventLeaderboardModule.h"
#include "features/events/contests/EventPvpModule.h"
#include "features/events/maps/EventMiniMapDef.h"
#include "features/events/maps/territory/EventTerritoryDef.h"
#include "features/events/modules/EventCollectionModule.h"
#include "features/events/modules/EventCompositeDef.h"
#include "features/events/modules/EventEocDef.h"
#include "features/events/modules/EventLogInDef.h"
#include "features/events/modules/EventMysteryBoxDef.h"
#include "features/events/modules/EventPointCollectorDef.h"
#include "features/events/modules/EventRoundsModule.h"
#include "features/events/modules/EventWinStreakDef.h"
#include "features/events/modules/PreEventDef.h"

namespace game {

class Quest;
struct EventKind;

using EventList = std::vector<std::reference_wrapper<const EventDef>>;

// An event's own layout, pictures and texts for one of its popups.
struct EventPopupDef {
    static constexpr std::string_view CALENDAR = "calendar";

    std::string id;
    std::string layout, hard_event_layout;     // for the event's own levels, and for popups without a level
    std::string nonevent_layout, hard_layout;  // for all other levels
    std::string layout_1;                      // the layout of a second page
    std::string compositeImageLayout, backgroundImage, image;
    std::vector<std::string> images, texts;
    std::string bannerText, message, message2, message3, buttonKey;

    static const rt::FieldList& fields();
};

// One live event: its schedule, its art, and the modules with its rules.
struct EventDef {
    struct Team {
        std::string icon;
        rt::Value color;
        std::string preGame, winGame, teamHook;
        static const rt::FieldList& fields();
    };

    static constexpr std::string_view DEFAULT_PATH = "com.fernlight.match.ui.popup.";
    static constexpr int LEVELS_IN_A_WORLD = 20;

    static EventDef from(const rt::Value& entry);
    void fromJSONObject(const rt::Value& entry);  // false, 0, "" and [] leave a field unchanged
    void parseEventModule(std::string_view key, const rt::Value& fromTheServer);
    void replaceBy(EventDef newer);  // keeps this event's pot, and `expired` if it is set
    const EventKind& kind() const;
    std::vector<const EventModule*> modules() const;  // in the order in which they handle a level

    // ---- goals ----
    UserEventProgressVO progress() const { return UserEventProgressVO::of(id); }
    const std::vector<EventGoalDef>& getGoals() const;
    const EventGoalDef* getGoal(std::string_view goalId) const;
    bool goalConditionMet(const EventGoalDef&,
                          const UserEventProgressVO&) const;  // true if the goal is reached and not yet paid
    bool rewardConditionMet(const RewardDef&) const;
    bool hasUnclaimedRewards() const;
    bool tookPart() const;  // true if the player has scored in its contest

    // ---- art and popups ----
    std::optional<EventPopupDef> getPopup(std::string_view key) const;
    std::string layoutOf(std::string_view popupKey, std::string_view otherwise = {}) const;
    // The class that `popups` names for this key, without the part before the last dot: "EocIntroPopup" for
    // "EoC.EocIntroPopup". Empty if there is none.
    std::string getClass(std::string_view key, std::string_view prefix = DEFAULT_PATH) const;
    bool canShowMapBadge() const;
    bool hasItsNotice() const;  // true once the picture for its popups is loaded

    // ---- levels; `currentFlow` is the id of the event that owns the level, or empty for the main map ----
    bool isLevelValid(int levelId, std::string_view currentFlow) const;  // whether it counts for the event
    bool isLevelValid(const PlayedLevel&) const;
    // The next three return true if they changed the player's record.
    bool onLevelWin(int levelId, std::string_view currentFlow) const;
    bool onWinGrown(int levelId, std::string_view currentFlow) const;
    bool onLevelFail(int levelId, std::string_view currentFlow) const;
    void checkForHardClose() const;      // settles a level that was interrupted by closing the game
    void bankPot() const;                // call at the event's end
    void settleMap() const;              // advances its map without showing it, and pays the goals reached
    bool isHardNode(int levelId) const;  // true for the level at the map's hard node

    bool isInCooldown(double now) const { return cooldownTime > 0 && cooldownTime <= now && now < endTime; }
    bool isPaidWithKeys() const { return minimap && minimap->currency != "life"; }
    bool isWeekendLeague() const { return subtype == EventTypes::EVENT_SUBTYPE_WEEKEND_LEAGUE; }
    EventList subEvents() const;
    const Standings* standings() const;  // the module of its contest; null if it has none
    const EventPvpModule* versus() const { return pvp ? &*pvp : tvt ? &*tvt : nullptr; }
    EventPvpModule* versus() { return pvp ? &*pvp : tvt ? &*tvt : nullptr; }

    const rt::Value& getQuestObject() const;  // the data for a QuestVO; absent if the event has no quest
    Quest* getQuest() const;
    Quest* getSecondaryQuest() const;
    bool hasBoostEnded() const;  // true if its quest has a boost whose time is over
    rt::Value getTrackingData() const;

    static const rt::FieldList& fields();

    std::string id;
    std::string defaultConfigId;  // the template that filled in the missing keys of its entry
    std::string type;
    std::string subtype;
    int priority = 0;
    bool enabled = false;
    bool expired = false;
    bool expirable = false;
    double startTime = 0;  // times are milliseconds since 1970
    double endTime = 0;
    double cooldownTime = 0;
    double intervalTime = 0;  // a duration: from one start of a repeating event to the next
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
    bool countsWinstreak = true;  // its own levels also get the boosters of a running streak event
    std::string truckArmature;
    rt::Value dynamicTuning;
    bool DTE = false;  // wins in this event are reported to the difficulty tuning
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
