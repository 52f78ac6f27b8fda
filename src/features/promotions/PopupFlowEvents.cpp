// The popups of live events and of the heist: on request, after a level, and on coming home.
#include "features/collections/CollectionsAssetLoader.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/BattleRoyalRoundsFlowManager.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/EventEndPopups.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/events/race/RaceEventRewardsController.h"
#include "features/heist/HeistManager.h"
#include "features/level/FirstTryWinManager.h"
#include "features/level/MatchStarter.h"
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/level/popups/before/Pregame.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/FakeClaimPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/Quest.h"
#include "features/rewards/PendingRewardPopup.h"
#include "features/rewards/RewardsPopup.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace EventTypes;
using Progress = UserEventProgressVO;

constexpr const char *EOC_INTRO = "EocIntroPopup", *CUP_HOME = "EOCHudPopup", *INTRO = "EventIntroPopup";

EventManager& events() {
    return Singleton::eventManager();
}

PopupContext about(const EventDef& event) {
    return {.eventId = event.id};
}

std::string flag(const char* name, const EventDef& event) {
    return std::string(name).append(event.id);
}

// True the first time in the player's life.
bool markAsShown(const EventDef& event, const std::string& mark) {
    if (event.progress().hasShown(mark)) return false;
    Progress::edit(event.id, [&mark](Progress& progress) { progress.shownPopups.push_back(mark); });
    return true;
}

bool tellIfOffline(std::string_view body, std::string_view button = {}) {
    if (Singleton::networkAvailable()) return false;
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(texts.getText("no_internet_connection_title"), texts.getText(body),
                           button.empty() ? "" : texts.getText(button))
        ->pushToQueue();
    return true;
}

bool showsItsNotice(const EventDef& event) {
    return Singleton::assetManager().hasTexture(event.noticeImageLg);
}

int goToTheNewestLevel() {
    const int level = Singleton::user().unlockedLevelId();
    MatchStarter::standBefore(level);
    return level;
}

// The party, or else the cup, for a player who has finished the map.
const EventDef* eventBeyondTheMap() {
    if (!Singleton::user().isUserAtEOC()) return nullptr;
    const EventDef* party = events().getActiveEvent(EVENT_TYPE_EOC);
    return party ? party : events().getActiveEvent(EVENT_TYPE_DIZZY_OFF);
}

const char* homeOf(const EventDef& beyondTheMap) {
    return beyondTheMap.type == EVENT_TYPE_EOC ? EOC_INTRO : CUP_HOME;
}

void playTeamEvent(const EventDef& event) {
    if (tellIfOffline("event_generic_goonline", "connect_button_label")) return;
    const auto& rounds = event.roundsModule;
    if (!events().isRoundValid(event)) {
        if (!events().teamVsTeamFlowManager(event).timesUpShown)
            NamedPopups::queueOnce("EventTeamTimesUpPopup", about(event));
    } else if ((rounds && EventDef::now() < rounds->getRoundBufferEndTime(rounds->currentRound())) ||
               !event.progress().teamPicked) {
        NamedPopups::queueOnce("EventTeamRoundStartPopup", about(event));
    } else {
        events().mapFlowOf(event).showMapPopup();
    }
}

// These are played on the main map's own levels.
void playOnTheMainMap(const EventDef& event) {
    const int level = goToTheNewestLevel();
    const EventDef* streak = events().getActiveEvent(EVENT_TYPE_WIN_STREAK);
    if (const EventDef* beyond = eventBeyondTheMap())
        Singleton::popupFlowManager().eventPlayPopup(*beyond);
    else if (streak && !Singleton::firstTryWinManager().enabledOnLevel(level))
        NamedPopups::queueOnce("MainMapEventPlayLevelPopup", about(*streak));
    else
        Singleton::notificationDispatcher().send(NotificationType::REQUEST_START_GAME, {.eventId = event.id});
}

void openBoxes(const EventDef& event) {
    constexpr const char* POPUP = "EventMysteryBoxPopup";
    const bool wasWatched = Singleton::user().getVignetteWatched(event.startVignette);
    EventPopup::afterVignette(
        event.startVignette, [context = about(event), key = event.startVignette, wasWatched] {
            const bool hasPlayed = !wasWatched && Singleton::user().getVignetteWatched(key);
            hasPlayed ? NamedPopups::display(POPUP, context) : NamedPopups::queueOnce(POPUP, context);
        });
}

void introduceCollection(const EventDef& event) {
    const int levelId = goToTheNewestLevel();
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    rt::Ref<BaseUIBuilderPopup> play;
    if (const EventDef* beyond = eventBeyondTheMap())
        play = makePopupNamed(homeOf(*beyond), about(*beyond));
    else if (level)
        play = Pregame::makePopup(Singleton::firstTryWinManager().enabledOnLevel(levelId)
                                      ? "PregameRevampPopup"
                                      : "RegularPlayLevelPopup",
                                  *level, {});
    rt::make<EventHelpPopup>(event, EventHelpPopup::Options{.introPopup = play})->insertFirstInQueue();
}

// One that was running when the game was closed counts too.
bool hasBoostEnded(const EventDef& event) {
    const Quest* quest = event.questBoostEnabled ? event.getQuest() : nullptr;
    return quest && quest->boostEndTime() != 0 && double(quest->boostEndTime()) <= EventDef::now();
}

void offerBoostAgain(const EventDef& event) {
    NamedPopups::queue("CollectionPurchaseBoostPopup", about(event));
}

void showContestAfterAWin(const EventDef& event) {
    if (Pregame::isOnLevelScreen())
        NamedPopups::queue("CollectionEventCompletedPopup", {.eventId = event.id, .subject = "ignoreExit"});
    if (const std::string own = event.getClass("leaderboard"); !own.empty())
        NamedPopups::queue(own, about(event));
}

void showWhatALevelChanged(const EventDef& event, bool hasRoom) {
    const Progress progress = event.progress();
    const bool won = Singleton::user().wonLastLevel();
    if (event.type == EVENT_TYPE_WIN_STREAK) {
        const std::string result(EventWinStreakDef::lastLevelResult(event));
        if (result.empty()) return;
        NamedPopups::queueOnce("EventWinStreakPopup", {.eventId = event.id, .subject = result});
        Singleton::eventRewardManager().checkForEventRewards(event);
    } else if (event.type == EVENT_TYPE_COLLECTION) {
        if (!event.fakePvp || !won || progress.pvpScore == progress.previousPvpScore) return;
        if (hasBoostEnded(event) && event.getQuest()->isBoostActive()) offerBoostAgain(event);
        showContestAfterAWin(event);
    } else if (event.type == EVENT_TYPE_PLAYER_VS_PLAYER) {
        if (!event.isWeekendLeague() && won && progress.collectionScore != progress.previousCollectionScore)
            showContestAfterAWin(event);
    } else if (isOneOf(event.type, {EVENT_TYPE_EOC, EVENT_TYPE_DIZZY_OFF})) {
        if (progress.currentProgress == progress.previousProgress) return;
        Singleton::eventRewardManager().checkForEventRewards(event);
        if (hasRoom) NamedPopups::queueOnce(homeOf(event), about(event));  // else home's button leads there
    } else if (event.type == EVENT_TYPE_HIGH_ROLLERS && event.pointCollector) {
        NamedPopups::queue("HighRollersIntroPopup", about(event));
    }
}

// An event that still has its popup to come shows its prizes there, and some are paid as their popup comes.
bool hasItsOwnPopup(const Prize& prize) {
    if (prize.key == PendingRewardPopup::PRIZE)
        return FLPopUpManager::hasPopupInQueue(PendingRewardPopup::NAME);
    if (prize.key == RaceEventRewardsController::PRIZE)
        return FLPopUpManager::hasPopupInQueue(RewardsPopup::NAME);
    const EventDef* event = events().getEvent(prize.event);
    if (!event || EventRewardManager::eventOfClaim(prize.key) != event->id) return false;
    if (prize.key != EventRewardManager::finalClaimOf(event->id))
        return event->type == EVENT_TYPE_TEAM_VS_TEAM
                   ? events().teamVsTeamFlowManager(*event).timesUpShown
                   : events().isActive(event->id) &&
                         isOneOf(event->type,
                                 {EVENT_TYPE_EOC, EVENT_TYPE_DIZZY_OFF, EVENT_TYPE_WIN_STREAK}) &&
                         event->progress().currentProgress != event->progress().previousProgress;
    if (event->isWeekendLeague()) return FLPopUpManager::hasPopupInQueue("WeekendLeagueRewardsPopup");
    return std::ranges::count(events().getEventsWithUnshownEndPopup(), event->id, &EventDef::id) > 0;
}

void noteAsShown(const Prize& prize) {
    UnseenPrizes::forget(prize.key);
    const EventDef* event = events().getEvent(prize.event);
    if (event && prize.key == EventRewardManager::finalClaimOf(event->id))
        EventRewardManager::noteEndingAsShown(*event);
}

void offerLeaguePrize(const EventDef& league) {
    Singleton::eventRewardManager().settle(league);
    if (!UnseenPrizes::goodsOf(EventRewardManager::finalClaimOf(league.id)).empty())
        NamedPopups::queueOnce("WeekendLeagueRewardsPopup", about(league));
}

enum class HeistNews { Introduction, SeasonCover, SpecialMoment };

void showHeistNews(HeistNews news) {
    HeistManager& heist = Singleton::heistManager();
    User& user = Singleton::user();
    if (news == HeistNews::Introduction) {
        NamedPopups::queue("HeistHelpPopup");
        NamedPopups::queue("HeistIntroPopup");
        user.setFeatureData("Heist", "lastHeistSeasonCoverViewed", -1);
        user.recordPopupShownTime("HeistFTUE");
    } else if (news == HeistNews::SeasonCover) {
        user.setFeatureData("Heist", "lastHeistSeasonCoverViewed", heist.currentEventIndex());
        CollectionsAssetLoader::instance().loadCollectiblesSprites(
            [] { NamedPopups::queueFirst("HeistSeasonPopup"); },
            heist.getCurrentEventFeaturedComponentRewards());
    } else {
        NamedPopups::queueFirst("HeistSpecialMomentsPopup");
        heist.specialMoments().hasShownSpecialMomentPopup = true;
    }
}

}  // namespace

// ---- on request ----

void PopupFlowManager::eventPlayPopup(const EventDef& event) {
    static constexpr std::pair<Code, const char*> MAIN_POPUPS[] = {
        {EVENT_TYPE_COLLECT_POINTS, "MinimapPointsPopup"},
        {EVENT_TYPE_EOC, EOC_INTRO},
        {EVENT_TYPE_DIZZY_OFF, CUP_HOME},
        {EVENT_TYPE_HIGH_ROLLERS, "HighRollersIntroPopup"},
        {EVENT_TYPE_TERRITORY, "TerritoryDisplayPopup"},
        {EVENT_TYPE_WIN_STREAK, "EventWinStreakPopup"},
        {EVENT_TYPE_LOG_IN, "EventCalendarPopup"}};
    if (event.expired || events().isEventComplete(event)) return afterMapReady();
    if (EventManager::eventRequiresUpdate(event)) return Singleton::crmManager().clientUpdate();

    if (event.type == EVENT_TYPE_TEAM_VS_TEAM) playTeamEvent(event);
    if (event.type == EVENT_TYPE_LIMITED_TIME_MINIMAP) events().mapFlowOf(event).showMapPopup();
    if (event.type == EVENT_TYPE_MYSTERY_BOX) openBoxes(event);
    if (isOneOf(event.type, {EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_TYPE_COLLECTION})) playOnTheMainMap(event);
    if (event.type == EVENT_TYPE_HIGH_ROLLERS) tellIfOffline("event_leaderboard_offline");
    for (const auto& [type, popup] : MAIN_POPUPS)
        if (type == event.type) NamedPopups::queueOnce(popup, about(event));
}

bool PopupFlowManager::eventIntroPopup(const EventDef& event) {
    if (!event.enabled || event.expired || events().isEventComplete(event) ||
        !Singleton::sessionFlags().minimapCurrentFlow.empty() || EventManager::eventRequiresUpdate(event))
        return false;
    if (event.type == EVENT_TYPE_MYSTERY_BOX) return introduceBoxes(event);
    const std::string introduced = flag(INTRO, event);
    if (isShown(introduced)) return false;

    if (event.type == EVENT_TYPE_DIZZY_OFF) {
        NamedPopups::queueOnce(CUP_HOME, about(event));
        return false;
    }
    if (event.type == EVENT_TYPE_COLLECTION) {
        introduceCollection(event);
    } else if (event.type == EVENT_TYPE_TERRITORY) {
        NamedPopups::queueFirst("EventTerritoryIntroPopup", about(event));
    } else if (event.type == EVENT_TYPE_EOC) {
        NamedPopups::queueFirst(EOC_INTRO, about(event));
    } else if (event.type == EVENT_TYPE_TEAM_VS_TEAM) {
        NamedPopups::display(INTRO, about(event));
    } else {
        if (event.type == EVENT_TYPE_HIGH_ROLLERS) tellIfOffline("event_leaderboard_offline");
        if (event.progress().hasShown(flag("intro", event))) return false;
        const std::string own = event.getClass("intro");
        const bool hasItsOwn = !own.empty() && NamedPopups::queue(own, about(event));
        if (!hasItsOwn && (event.isWeekendLeague() || !NamedPopups::queue(INTRO, about(event)))) return false;
    }
    setShown(introduced);
    return event.type != EVENT_TYPE_TERRITORY;  // its map opens behind its introduction
}

bool PopupFlowManager::introduceBoxes(const EventDef& event) {
    const bool explains =
        firstTimeFor(flag("EventInfoPopup", event)) && markAsShown(event, flag("info_", event));
    if (explains) rt::make<EventHelpPopup>(event)->displayPopUp();

    constexpr const char* TRADEOUT = "EventCurrencyTradeoutPopup";
    if (!event.mysterybox || !event.mysterybox->canTradeOut(EventDef::now()) ||
        !firstTimeFor(flag(TRADEOUT, event)))
        return explains;
    EventPopup::afterVignette(event.endVignette,
                              [context = about(event)] { NamedPopups::display(TRADEOUT, context); });
    return true;
}

void PopupFlowManager::showCheckRewardsPopup(const EventDef& event) {
    if (const std::string own = event.getClass("checkRewards"); !own.empty())
        NamedPopups::display(own, about(event));
}

// ---- after a level ----

bool PopupFlowManager::preTransitionEventPopup() {
    const int queued = FLPopUpManager::queueLength();
    for (const EventDef& event : events().getActiveEventsByPriority({.filterCompleted = true}))
        showWhatALevelChanged(event, FLPopUpManager::queueLength() - queued < _room);
    return false;
}

void PopupFlowManager::preTransitionEventPopup(const LevelResult& won) {
    if (Singleton::firstTryWinManager().enabled() && !won.level.source.empty())
        rt::make<PostGameRevampPopup>(won)->pushToQueue();
    else
        preTransitionEventPopup();
}

// ---- events that have ended ----

std::optional<EventList> PopupFlowManager::getPendingEvents() {
    if (!FeaturesConfig::EVENTS_REWARD_POPUP()) return {};
    return events().getEventsWithUnshownEndPopup();
}

bool PopupFlowManager::checkPendingRewards(const std::string& eventId) {
    return EventEndRewardsPopup::pendingRewardsOf(eventId).has_value();
}

bool PopupFlowManager::pendingRewardsVisual() {
    if (const std::optional<EventList> ended = getPendingEvents()) {
        const int queued = FLPopUpManager::queueLength();
        for (const EventDef& event : *ended)
            if (FLPopUpManager::queueLength() - queued < _room &&  // else its badge or the next arrival tells
                isOneOf(event.type, {EVENT_TYPE_HIGH_ROLLERS, EVENT_TYPE_EOC, EVENT_TYPE_PLAYER_VS_PLAYER,
                                     EVENT_TYPE_COLLECTION, EVENT_TYPE_TEAM_VS_TEAM, EVENT_TYPE_DIZZY_OFF}))
                showEventEndPopup(event);
    }
    const LocalData data = Singleton::localPersist().localData();  // where earlier versions kept such prizes
    if (!data.pendingRewards.empty() && firstTimeFor("pendingRewardsVisual"))
        rt::make<FakeClaimPopup>(data.pendingRewards, data.eventTitle)->pushToQueue();
    checkWeekendLeagueRewards();
    showUnseenPrizes();
    return false;
}

// What was paid while the player was away, or the game closed over it: one popup for all that has one title.
void PopupFlowManager::showUnseenPrizes() {
    rt::OrderedMap<std::vector<Prize>> byTitle;
    for (const Prize& prize : UnseenPrizes::all())
        if (!hasItsOwnPopup(prize))
            byTitle[prize.title.empty() ? "success_title" : prize.title].push_back(prize);

    const int queued = FLPopUpManager::queueLength();
    for (const auto& [title, prizes] : byTitle) {
        if (FLPopUpManager::queueLength() - queued >= _room) return;  // the next arrival tells
        Rewards goods;
        for (const Prize& prize : prizes) goods.insert(goods.end(), prize.goods.begin(), prize.goods.end());
        const auto popup = rt::make<FakeClaimPopup>(goods, title);
        popup->setExitCallback([prizes = prizes] { std::ranges::for_each(prizes, noteAsShown); });
        popup->pushToQueue();
    }
}

void PopupFlowManager::showEventEndPopup(const EventDef& event) {
    if (!firstTimeFor(std::string(event.id).append("eventRewardPopup"))) return;
    if (!event.standings())  // nobody was ranked, so there is no place to tell and no prize
        return Progress::edit(event.id, [](Progress& progress) { progress.shownCompleted = true; });
    queueEventEndPopup(event.id, 5);
}

void PopupFlowManager::queueEventEndPopup(const std::string& eventId, int retries) {
    const EventDef* event = events().getEvent(eventId);
    if (!event) return;
    if (!showsItsNotice(*event)) {
        if (retries > 0) after(1, [this, eventId, retries] { queueEventEndPopup(eventId, retries - 1); });
        return;
    }
    const Rewards rewards =
        checkPendingRewards(eventId)
            ? *EventEndRewardsPopup::pendingRewardsOf(eventId)
            : EventRewardManager::finalResultOf(*event).value_or(EventRewardManager::FinalResult{}).rewards;
    if (rewards.empty()) return endWithoutAPrize(*event);
    const auto queue = [event = *event, rewards] {
        rt::make<EventEndRewardsPopup>(event, rewards)->pushToQueue();
    };
    const auto component = std::find_if(rewards.rbegin(), rewards.rend(), [](const RewardDef& reward) {
        return reward.type == Rewarder::REWARD_COMPONENT;
    });
    component == rewards.rend() ? queue()
                                : Singleton::mysteryBoxLoaderController().loadSetId(component->asset, queue);
}

// Who came to watch gets no popup with nothing in it. Where the server has not said yet what there is to win,
// the next run asks again.
void PopupFlowManager::endWithoutAPrize(const EventDef& event) {
    if (Singleton::eventRewardManager().payEnding(event)) EventRewardManager::noteEndingAsShown(event);
}

// ---- the league, boosts, keys and teams ----

void PopupFlowManager::checkWeekendLeagueRewards() {
    if (Singleton::uiManager().activeScreenID() != ScreenID::MAIN_MAP_SCREEN) return;
    const auto isRanked = [](const EventDef& event) {
        return event.isWeekendLeague() && event.pvp && event.pvp->user;
    };
    for (const EventDef& event : events().getConfiguredEvents())
        if (isRanked(event) && event.pvp->user->weekendLeagueDisqualified) offerLeaguePrize(event);
    for (const EventDef& event : events().getEventsWithUnshownEndPopup(EventManager::League::Included))
        if (isRanked(event) && !event.pvp->user->weekendLeagueDisqualified) offerLeaguePrize(event);
}

bool PopupFlowManager::preEventsFTUE() {
    const EventDef* league =
        events().getInTimeEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    if (!league || !league->preEvent ||
        league->preEvent->getPreEventState(*league).hasFlag(PreEventDef::PRE_EVENT_STATE_END) ||
        !markAsShown(*league, flag("intro", *league)))
        return false;
    NamedPopups::queue("EventWeekendLeagueHelpPopup", about(*league));
    return true;
}

bool PopupFlowManager::eventSpecialFlow() {
    bool hasOffered = false;
    for (const EventDef& event : events().getActiveEvents())
        if (event.getQuestObject()["boosterBonusTimePurchase"].toBool())
            hasOffered |= collectionBoostPopup(event);
    return hasOffered;
}

bool PopupFlowManager::collectionBoostPopup(const EventDef& event) {
    const std::string mark = std::string(event.id).append(".CollectionPurchaseBoostPopup");
    if (!hasBoostEnded(event) || Singleton::localPersist().localData().pendingPopups[mark].toBool())
        return false;
    Singleton::localPersist().edit([&mark](LocalData& data) { data.pendingPopups.set(mark, true); });
    offerBoostAgain(event);
    return true;
}

bool PopupFlowManager::enoughEventKeysPopup() {
    constexpr const char* POPUP = "EnoughKeysPopup";
    const SessionFlagsVO& session = Singleton::sessionFlags();
    const EventDef* map = events().getActiveEvent(EVENT_TYPE_LIMITED_TIME_MINIMAP);
    if (!map || !map->enabled || events().isEventComplete(*map) || !map->minimap ||
        map->minimap->currency != EventManager::CURRENCY_TYPE_KEY || !session.minimapCurrentFlow.empty() ||
        session.minimapJustShown)
        return false;
    const EventGoalDef* node = events().minimapEventLevelFlowManager(*map).getCurrentGoalDef();
    return node && Singleton::user().getKeyTotalAmount(map->id) >= node->currencyAmount &&
           firstTimeFor(POPUP) && NamedPopups::queue(POPUP, about(*map));
}

bool PopupFlowManager::timesUpPopup() {
    if (tellIfOffline("event_generic_goonline", "connect_button_label")) return false;
    const EventDef* teams = events().getActiveEvent(EVENT_TYPE_TEAM_VS_TEAM);
    if (teams && !events().teamVsTeamFlowManager(*teams).timesUpShown && !events().isRoundValid(*teams))
        NamedPopups::queue("EventTeamTimesUpPopup", about(*teams));
    return false;
}

// ---- the heist ----

bool PopupFlowManager::heistPopup() {
    HeistManager& heist = Singleton::heistManager();
    if (heist.hasSavedRun() && !heist.isHeistActive()) heist.settleWonRun();  // the cellar closed meanwhile
    if (!heist.isHeistActive() && !heist.isWinPopupOwed()) return false;
    if (heist.isWinPopupOwed())
        NamedPopups::queue("HeistEndWinPopup");
    else if (heist.hasSavedRun())
        NamedPopups::queue("HeistPlayPopup");
    return true;
}

bool PopupFlowManager::heistSpecialPopups() {
    HeistManager& heist = Singleton::heistManager();
    if (!heist.isHeistActive()) return false;
    std::optional<HeistNews> news;
    if (!Singleton::user().isPopupShowed("HeistFTUE"))
        news = HeistNews::Introduction;
    else if (heist.heistConfigVO()->showSeasonCoverOnMap && !heist.lastSeasonCoverViewed())
        news = HeistNews::SeasonCover;
    else if (heist.specialMoments().isSpecialMoment() && !heist.specialMoments().hasShownSpecialMomentPopup)
        news = HeistNews::SpecialMoment;
    if (!news) return false;

    const auto show = [chosen = *news] {
        Singleton::skeletonAnimationManager().processLoadedSkeletons();
        showHeistNews(chosen);
    };
    if (heist.areHeistAssetsLoaded()) {
        show();
    } else {
        heist.enqueueAssets();
        Singleton::assetLoader().loadScenes("heistBadge", guarded(show), LoadDelay::None);
    }
    return true;
}

}  // namespace game
