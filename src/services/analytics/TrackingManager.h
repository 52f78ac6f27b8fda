// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

struct DioramaDef;
struct EventDef;
struct EventGoalDef;
struct LevelDef;
struct UserEventProgressVO;
class NarrativeSeason;
class Quest;

struct TutorialStep {
    int ftueNum = 0;
    std::string where;
    std::string what;
};

// The analytics: a hook for each thing that the game reports. An event carries what its hook was told, and
// goes to the log and to whoever listens for RECORDED.
class TrackingManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "TrackingManager";
    static constexpr rt::Message<rt::Value> RECORDED{"recorded"};  // {event, ...its parameters}
    using Text = std::string_view;
    using Map = const rt::Value&;

    void init() {}
    void initListeners() {}
    void startSession() {}
    void libEndSession() {}
    void flush() {}
    void addActiveEvents(rt::Value& values) { values.set("activeEvents", rt::Value::array()); }
    int getItemBal(Text itemName) const;  // -1: nothing that the player can hold

    // ---- rounds and boosters ----
    void roundStart(Text levelHash, int levelId);
    void roundEnd(Text levelHash, int levelId, bool levelComplete, Map board);
    void levelUp(int newLevel);
    void gamePowerup(Text typeCD, Text itemId = {}, const LevelDef* = nullptr);
    void gamePowerUpCustomItem(Text typeCD, Map trackingData);

    // ---- purchases and grants ----
    void onStoreBuy(Map purchase);
    void trackStickerPackPurchase(Text stickerPackId, int price);
    void trackHoloConvert(Text name, int stickersConverted);
    void trackMTX(Text productId, Map values);
    void gameBalance();
    void pushGameBonus(Map);
    void gameBonus(Text currencyCD, int amount, Text source = {}, Text bundleId = {});
    void gameBonusItem(Text itemId, int amount, Text source = {}, Text bundleId = {});
    void collectionsBonus(Text itemId, int amount, Text currencyCd, Text origin);
    void firstLoginBonus(int amount);
    void fbLoginBonus(int amount);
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
    void eocUserRank(int userRank, int userScore, bool endOfRound = false);  // ranks count from 0
    void highRollersEventEnd(const EventDef&, int userRank, int userScore);
    void teamPicked(const EventDef&, Text teamId);
    void teamProgress(const UserEventProgressVO&);
    void tvtRoundEnded(const UserEventProgressVO&);
    void questStart(const Quest&);
    void questProgress(const Quest&);
    void vessasSavingsStart();
    void vessasSavingsProgress(int newScore);
    void dioramaStart(const DioramaDef&);
    void dioramaProgress(const DioramaDef&, Text stickerPackId);
    void narrativeStart(const NarrativeSeason&);
    void narrativeProgress(const NarrativeSeason&, int ctaCost);
    void heistStart(bool isFree);
    void heistProgress(Map data);
    void taskStart(Map);
    void taskUpdate(Map);
    void taskEnd(Map);
    void rateStart(Map map) { taskStart(map); }
    void ratingUpdate(Map map) { taskUpdate(map); }
    void dioramaRevampStart(Map map) { taskStart(map); }
    void dioramaUpdate(Map map) { taskUpdate(map); }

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
    void appAdNetwork(Map adNetworkEvent);
    void gameTutorialstep(int stepNum = CURRENT_STEP, const TutorialStep& = {});
    void gameTutorialskip(int stepNum);
    void vignetteShown(int vignetteID) { gameTutorialstep(vignetteID); }
    void vignetteSkip(int vignetteID) { gameTutorialskip(vignetteID); }

    // ---- what is shown and touched ----
    void appPopupShowed(Text popupCD);
    void appPopupClicked(Text popupCD, Text clickCD, Text sku = {}, Map extraParams = {});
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

    // `more` is laid over the parameters.
    void record(Text event, std::initializer_list<rt::Value::Member> parameters = {}, Map more = {});
};

// The stopwatch of the loading times.
class LoadingTimeTracker : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoadingTimeTracker";

    void timeStart();
    void timeStop() {}
    std::int64_t msSinceStart() const;

private:
    std::int64_t _start = 0;
};

}  // namespace game
