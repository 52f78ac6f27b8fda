// Which popups open when
//
// At an arrival at home, the page calls afterMapReady, which goes through a fixed list of checks, the most
// important first. Each check may queue popups. An arrival has "popupLimiterMaxAmount" places, and a check
// that returns true takes one. The list ends early when no place is left, or when the popups reach the number
// that the caller allows. A popup that shows only once in a run of the game has a flag here; one that shows
// only once per player has it in the profile.
//
// Home opens popups only while the player is looking at it. A popup that has to load its pictures first
// checks again afterwards (isHomeInView). If the player has turned the page by then, or plays a level, the
// popup waits for the next arrival, and its flag is not set.
//
// Around a level, the level screen asks for "the popup after a win" and so on. The choice between the plain
// popups and those of a live event is made here. Popups of other features are opened by the name of their
// class, as in the events' documents.
//
// PopupFlowArrival.cpp has the list, PopupFlowLevel.cpp the popups around a level, and PopupFlowEvents.cpp
// those of live events and the heist. The checks for a rating and for the first tour of the dioramas are with
// those features (RatingArrival.cpp, FTUEDiorama.cpp).
#pragma once
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"

#include <set>

namespace game {

class BaseUIBuilderPopup;
struct EventDef;
struct LevelDef;
struct LevelResult;
struct RequestStartGameDef;

class PopupFlowManager : public IService {
public:
    static constexpr rt::Name NAME = "PopupFlowManager";
    static constexpr std::string_view CRM_GAME_LAUNCH = "CRMGameLaunch", HAPPY_HOUR = "happyHour";
    static constexpr std::string_view OUT_OF_LIVES = "outOfLives";  // shown at most once between two levels
    static constexpr std::string_view NETWORK_UNAVAILABLE_POPUP = "networkUnavailablePopup";

    void injectDependencies(ServicesManager&) override;

    // ---- at home ----
    static constexpr int UNLIMITED = std::numeric_limits<int>::max();
    // `playsOn`: the player has asked for a level.
    void afterMapReady(int roomForPopups = UNLIMITED, bool playsOn = false);
    static bool isAtHome();      // on the hub's first page; see hub/MainMapScreen.cpp
    static bool isHomeInView();  // at home, and no tutorial or event's map covers the page
    void renewExpiredQuests();
    bool fbConnectPopup();
    bool timesUpPopup();
    bool hasAnIntroduction() const;  // a feature's introduction is due; the race's popups wait for it
    bool isTimeForASale() const;     // no introduction, tutorial or prize is due

    // ---- once in a run of the game, and again on each new day while the window stays open ----
    void beginAnArrival();
    // Queues the popup, unless it was shown or is queued already. A queued popup does not count as shown: if
    // a level starts first, the popup is dropped and can be offered again.
    enum class Place { First, Last };
    bool offer(const std::string& name, const rt::Ref<BaseUIBuilderPopup>&, Place = Place::Last,
               rt::Action shown = nullptr);
    bool isOffered(const std::string& name) const;
    bool firstTimeFor(std::string_view name) { return _shown.emplace(name).second; }  // also sets the flag
    void setShown(std::string_view popupName) { _shown.emplace(popupName); }
    bool isShown(std::string_view name) const { return _shown.contains(name); }
    bool crmGameLaunchShowed() const { return isShown(CRM_GAME_LAUNCH); }
    bool networkUnavailablePopupShown() const { return isShown(NETWORK_UNAVAILABLE_POPUP); }
    void resetNetworkUnavailablePopup() { _shown.erase(std::string(NETWORK_UNAVAILABLE_POPUP)); }

    // ---- around a level ----
    struct Choice {
        std::string popupClass, eventId;
        bool operator==(const Choice&) const = default;
    };
    // If no live event has a popup for this win, clears SessionFlagsVO::minimapCurrentFlow, which may still
    // name an event that has ended.
    static Choice chooseLevelCompletePopup(const LevelDef&);
    static Choice chooseLevelFailPopup(const LevelDef&, const EventDef*);

    void queuePregamePopup(std::string_view popupClass, const LevelDef&, const RequestStartGameDef&);
    void showLevelStartSlider(const LevelDef&);
    void showPrefailSlider(const LevelDef&);
    void showEndGameSlider(rt::Name type, int levelId = -1);
    void showLevelCompletePopup(const LevelResult&);
    void showLevelFailPopup(const LevelDef&, const EventDef* = nullptr);
    void showRelockPopup(const LevelDef&, const EventDef&);
    static void showLevelResultData(bool won);  // for a game that was started in the level editor
    void showLevelUnavailablePopup();
    void showConfirmQuitGamePopup(const LevelDef&);
    void showQuitAppPopup();

    // ---- live events ----
    bool eventIntroPopup(const EventDef&);  // false if the event itself may open now
    void eventPlayPopup(const EventDef&);
    bool preTransitionEventPopup();  // shows what the last level has changed in the events
    void preTransitionEventPopup(const LevelResult& won);
    void showEventEndPopup(const EventDef&);  // at most once in a run
    void queueEventEndPopup(const std::string& eventId, int retries = 5);
    static void showCheckRewardsPopup(const EventDef&);  // the event's own list of its prizes, if any
    static bool checkPendingRewards(const std::string& eventId);  // its end popup was queued, but not closed
    // Events whose end popup the player has not seen; none if such popups are switched off.
    static std::optional<std::vector<std::reference_wrapper<const EventDef>>> getPendingEvents();

private:
    void listenForLoadingPopups();
    void openStorePopup(int minValue);

    // The checks of afterMapReady's list. Each returns true if it takes one of the arrival's places.
    bool newNarrativeContentPopup();
    bool ratingPopup();
    bool showFTUEs();
    bool newCollection();
    bool dailyBonus();
    bool crmGameLaunch();
    bool dailyLogin();
    bool avatarUnlockPopup();
    bool storePopup();
    bool narrativePendingPearls();
    bool newSeasonalNarrativeStartPopup();
    bool questPopup();
    bool happyHour();
    bool outOfLives();
    bool passedFriendPopup();
    bool sendLivesPopup();
    bool rateApp();
    bool FTUEPopups();
    bool endOfContent();
    void showInitialRatingsFlow();
    void showRatingFlow();

    bool introduceBoxes(const EventDef&);
    bool offerTheTrade(const EventDef&);
    bool tradeAfterTheEnd();
    void endWithoutAPrize(const EventDef&);
    bool collectionBoostPopup(const EventDef&);
    bool heistPopup();
    bool pendingRewardsVisual();
    void showUnseenPrizes();
    static const EventDef* leagueToExplain();
    bool preEventsFTUE();
    static bool leagueBegins();
    bool eventSpecialFlow();
    bool enoughEventKeysPopup();
    static bool hasAPrizeToShow();
    bool isTimeToConnect() const;
    bool heistIntroduction();
    bool heistSpecialPopups();
    void checkWeekendLeagueRewards();

    // For the check that is running
    int _room = UNLIMITED;  // how many popups it may still queue
    bool _playsOn = false;  // the player has asked for a level
    std::set<std::string, std::less<>> _shown;
    rt::Milliseconds _today = rt::runtime().time().localMidnight();
    rt::Weak<BaseUIBuilderPopup> _storePopup, _loadingPopup, _narrativeLoadingPopup;
    std::map<std::string, rt::Weak<BaseUIBuilderPopup>> _offered;  // by the name given to `offer`
};

}  // namespace game
