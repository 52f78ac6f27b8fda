// Everything that the game reports about itself
//
// A hook turns something that happened into an event of AnalyticsHooks.h with a flat map of parameters, and
// passes it to AnalyticsManager, which posts events in batches. Events are dropped until the first session is
// open. Hooks that need a feature's data are defined in features/tracking.
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"
#include "services/analytics/AnalyticsValidator.h"

#include <optional>

namespace game {

struct AdNetworkEvent;
struct DioramaDef;
struct EventDef;
struct EventGoalDef;
struct LevelDef;
struct MTXTrackingData;
struct UserEventProgressVO;

struct TutorialStep {
    int hm_ftue_num = 0;
    std::string where;
    std::string what;
};

// The next three records tell the hooks about a quest, a season of the story, and a round between two teams.
struct TrackedQuest {
    std::string id;
    int target = 0;
    double progress = 0;  // 0 to 1
    std::int64_t logStartTime = 0;
};

struct TrackedSeason {
    struct Chapter {  // an episode, a scene or a part
        std::string id;
        std::vector<Chapter> inside;
    };
    std::string id;
    std::vector<Chapter> episodes;
    std::size_t episode = 0, scene = 0, part = 0;  // where the reader is
    std::int64_t startTime = 0;
    double completePercent = 0;
    int timesCompleted = 0;

    std::string getNarrativeId() const;
    std::string getNextNarrativeId() const;  // empty after the last part
};

struct TrackedTeams {
    struct Member {
        std::string id;
        double score = 0;
    };
    std::string groupId;
    int currentRound = 0, rank = 0;
    std::vector<Member> mine, theirs;  // best first
};

class TrackingManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "TrackingManager";
    // Sent for every event, even if it is then dropped. The value has the parameters, and the id as "event".
    static constexpr rt::Message<rt::Value> RECORDED{"recorded"};
    static constexpr std::string_view LEVEL_METRICS = "levelMetrics";
    using Text = std::string_view;
    using Map = rt::Value;

    void init();
    void initListeners();
    void startSession();
    void libEndSession();
    void flush();
    bool inited() const { return _inited; }
    bool available() const { return _available; }

    static void addActiveEvents(Map& values);
    static int getItemBal(Text itemName);  // -1 if the item has no balance

    // ---- rounds and boosters ----
    void roundStart(Text levelHash, const LevelDef* = nullptr);
    void roundEnd(Text levelHash, const LevelDef*, bool levelComplete, const rt::Value& roundMetrics);
    void levelUp(int newLevel);
    void gameEpisodeUnlock(int newLevel);
    void gamePowerup(Text typeCD, Text itemId, const LevelDef* = nullptr);
    void gamePowerUpCustomItem(Text typeCD, Map trackingData);

    // ---- purchases and grants ----
    // Call this before the price is taken, or add `isPaid` to the record. If a part of the story is bought,
    // `variations.nextPart` is its id.
    void onStoreBuy(const rt::Value& purchase);
    void trackStickerPackPurchase(Text stickerPackId, int price);
    void trackHoloConvert(Text name, int stickersConverted);
    void trackMTX(Text productId, const MTXTrackingData&);
    void gameBalance();  // sent once per run
    void pushGameBonus(Map);
    void gameBonus(Text currencyCD, int amount, Text source = {}, Text bundleId = {});
    void gameBonusItem(Text itemId, int amount, Text source = {}, Text bundleId = {});
    void collectionsBonus(Text itemId, int amount, Text currencyCd, Text origin);
    void firstLoginBonus(int amount) { loginBonus("initial_coins", amount); }
    void fbLoginBonus(int amount) { loginBonus("fb_connect", amount); }
    void socialReceiveGift(Text giftId, Text from, int amount, Text currencyCD);
    void eocRewardsReceived(const EventGoalDef&, Text eventId);
    void preGameBoosterAdReward(Text booster, int amount);
    struct AdReward {
        std::string currencyCD;
        int amount = 0;
        std::string backendId, tokenId, origin, completion, currentZone;
        int duration = -1;  // seconds
    };
    void gameBonusAd(const AdReward&);

    // ---- the features' tasks ----
    void eventStarted(const EventDef&);
    void eventGoalCompleted(const EventDef&, Text goalId);
    void eocUserRank(int userRank, int userScore, bool endOfRound = false);  // the best player has rank 0
    void highRollersEventEnd(const EventDef&, int userRank, int userScore);
    void teamPicked(const EventDef&, Text teamId, const TrackedTeams&);
    void teamProgress(const UserEventProgressVO&, const TrackedTeams&);
    void tvtRoundEnded(const UserEventProgressVO&, const TrackedTeams&);
    void questStart(const TrackedQuest&);
    void questProgress(const TrackedQuest&);
    void vessasSavingsStart();
    void vessasSavingsProgress(int newScore);
    void dioramaStart(const DioramaDef&);
    void dioramaProgress(const DioramaDef&, Text stickerPackId);
    void narrativeStart(const TrackedSeason&);
    void narrativeProgress(const TrackedSeason&, int ctaCost);
    void heistStart(bool isFree);
    void heistProgress(const rt::Value& data);  // {floor, maxFloor, totalTime, coinsSpend, lose}
    void taskStart(Map);
    void taskUpdate(Map);
    void taskEnd(Map);
    void rateStart(Map);
    void ratingUpdate(Map);
    void dioramaRevampStart(Map);
    void dioramaUpdate(Map map) { taskUpdate(std::move(map)); }

    // ---- the start, sessions and first steps ----
    static constexpr int CURRENT_STEP = -99;
    void appInitStart();
    void appInitEnd();
    void loadingTimesTracking(Text itemId, std::int64_t milliseconds);
    void sessionStarted();
    void endSession();
    void sessionData(Text backendId, Text tokenId, Text gsAndroidId, Text judi);
    void lowMemory(int count);
    void dlcCharacterMissing(Text characterName);
    void dlcCharacterFound(Text characterName);
    void abtestGroup(Text testId, Text groupId);
    void appAdNetwork(const AdNetworkEvent&);
    void gameTutorialstep(int stepNum = CURRENT_STEP, const std::optional<TutorialStep>& = {});
    void gameTutorialstep(int stepNum, const TutorialStep& step) {
        gameTutorialstep(stepNum, std::optional(step));
    }
    void gameTutorialskip(int stepNum);
    void vignetteShown(int vignetteID);
    void vignetteSkip(int vignetteID) { gameTutorialskip(vignetteID); }

    // ---- what the player sees and touches ----
    void appPopupShowed(Text popupCD);
    void appPopupClicked(Text popupCD, Text clickCD, Text sku = {}, const Map& extraParams = {});
    void trackButtonClick(Text popupCD, Text clickCD, Map params = {});
    void mainMapBadgeClicked(Text eventId, Text itemId, int sideMapLevelCd = -1);
    void appItemShowed(Text itemId);
    void appItemClicked(Text itemId, Text backendId = {}, Text tokenId = {});
    void appItemLoadStart(Text itemId);
    void appItemLoadEnd(Text itemId);
    void appItemLoadStartAds(Text itemId, Text itemType = "sdk_request");
    void appItemLoadEndAds(Text itemId, Text response, Text itemType = "sdk_request");
    void appItemLoadEndShow(Text itemId, Text itemType = "ad_load_end");

    // ---- friends ----
    static constexpr Text SOCIAL_CONNECT_AUTO_CONNECT = "auto_connect";
    static constexpr Text SOCIAL_CONNECT_FROM_SETTINGS_POPUP = "social_connect_from_settings_popup";
    static constexpr Text SOCIAL_CONNECT_FROM_MAIL_POPUP = "social_connect_from_mail_popup";
    static constexpr Text SOCIAL_CONNECT_FROM_HIGH_SCORE = "social_connect_from_high_score";
    static constexpr Text SOCIAL_CONNECT_FROM_LIVES_POPUP = "social_connect_from_lives_popup";
    static constexpr Text SOCIAL_CONNECT_FROM_TITLE = "social_connect_from_title";
    void socialClick(Text socialRef, Text trackingId, Text networkId);
    void socialConnect(Text socialRef, Text lastInviteId = {});
    void socialAskGift(Text giftId, std::span<const std::string> to, Text requestId);
    void socialSendGift(Text giftId, std::span<const std::string> to, Text requestId);
    void socialShare(Text shareTypeCD);

private:
    static constexpr Text AD_NETWORK = "IronSource";

    void pushToTrackingLib(Text id, const Map& values = Map::object());
    void pushValidated(Text id, const Map& values);
    void pushAndFlush(Text id, const Map& values);

    // Helpers for values that many events contain.
    static rt::Value ifGiven(Text text) { return text.empty() ? rt::Value() : text; }
    static double share(double part, double whole) { return whole > 0 ? part / whole : 0; }
    static int levelCd();
    static int whereThePlayerIs();  // the level of the current round; at home the next level
    static int roomId();            // 0 at home
    static int roundId();
    static Map withBalances(Map);
    static Map withActiveEvents(Map);
    static Map aboutItem(Text itemId);
    static bool isOnHub();

    Map getGamePowerUp(Text typeCD, const LevelDef*, Map trackingData = {});
    void trackStarsSpent(const rt::Value& purchase, Map);
    void trackBundle(const rt::Value& purchase, const rt::Value& coinsAfterwards);
    void trackItemBuy(const rt::Value& purchase, Map);
    void loginBonus(Text itemId, int amount);
    void trackGifts(Text event, Text giftId, std::span<const std::string> to, Text requestId);

    bool _inited = false, _available = false;
    bool _balanceReported = false;
    Map _boostersUsed = Map::object({{"pregame", 0}, {"ingame", 0}, {"postgame", 0}});
    AnalyticsValidator _analyticsValidator;
};

class LoadingTimeTracker : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoadingTimeTracker";

    void timeStart();
    void timeStop();  // writes the time into `text`; msSinceStart keeps counting
    std::int64_t msSinceStart() const;
    const std::string& text() const { return _text; }

private:
    std::int64_t _start = 0;
    std::string _text = "----";
};

}  // namespace game
