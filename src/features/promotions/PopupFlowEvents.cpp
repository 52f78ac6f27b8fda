// The popups of live events and of the heist: on request, after a level, and at an arrival at home.
#include "features/collections/CollectionsAssetLoader.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/EventEndPopups.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/events/race/RaceEventRewardsController.h"
#include "features/heist/HeistManager.h"
#include "features/level/MatchStarter.h"
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/FakeClaimPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/PendingRewardPopup.h"
#include "features/rewards/RewardsPopup.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/story/popups/StoryPopup.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/worlds/UserUtil.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace EventTypes;
using Progress = UserEventProgressVO;

constexpr const char* INTRO = "EventIntroPopup";

EventManager& events() {
    return Singleton::eventManager();
}

PopupContext about(const EventDef& event) {
    return {.eventId = event.id};
}

std::string flag(const char* name, const EventDef& event) {
    return std::string(name).append(event.id);
}

std::string flagOfTheEnd(const EventDef& event) {
    return event.id + "eventRewardPopup";
}

void playOnTheMainMap(const EventDef& event) {
    const int level = Singleton::user().unlockedLevelId();
    MatchStarter::standBefore(level);
    const EventDef* streak = events().runningStreak();
    if (const EventDef* beyond = events().eventBeyondTheMap(); beyond && Singleton::user().isUserAtEOC())
        Singleton::popupFlowManager().eventPlayPopup(*beyond);
    else if (streak && !Singleton::firstTryWinManager().enabledOnLevel(level))
        NamedPopups::queueOnce("MainMapEventPlayLevelPopup", about(*streak));
    else
        bus().send(NotificationType::REQUEST_START_GAME, {.eventId = event.id});
}

// True if the event is the Fizz Cup's race to a certain number of wins, and the player has not yet seen who
// won. The cup's home popup will announce the winner, and then show the prize.
bool isAnnouncedByTheCup(const EventDef& race) {
    const EventDef* cup = events().eventBeyondTheMap();
    const EventDef* its =
        cup && cup->composite ? cup->composite->getEventByType(EVENT_TYPE_LEADERBOARD_FIRST) : nullptr;
    return its && its->id == race.id && !race.progress().hasShown("FIRST");
}

// True if the prize has a popup of its own, which is open or still to come.
bool hasItsOwnPopup(const Prize& prize) {
    if (prize.key == PendingRewardPopup::PRIZE)
        return FLPopUpManager::hasPopupInQueue(PendingRewardPopup::NAME);
    if (prize.key == RaceEventRewardsController::PRIZE)
        return FLPopUpManager::hasPopupInQueue(RewardsPopup::NAME);
    const EventDef* event = events().getEvent(prize.event);
    if (!event || EventRewardManager::eventOfClaim(prize.key) != event->id) return false;
    if (prize.key != EventRewardManager::finalClaimOf(event->id))
        return event->kind().isForTeams()
                   ? events().teamVsTeamFlowManager(*event).timesUpShown
                   : events().isActive(event->id) && event->kind().newsShowPrizes &&
                         event->progress().currentProgress != event->progress().previousProgress;
    if (event->isWeekendLeague()) return FLPopUpManager::hasPopupInQueue("WeekendLeagueRewardsPopup");
    if (isAnnouncedByTheCup(*event)) return true;
    if (!FeaturesConfig::EVENTS_REWARD_POPUP()) return false;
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
    if (news == HeistNews::Introduction) {
        heist.introduce();  // does nothing if the player has already found the heist
    } else if (news == HeistNews::SeasonCover) {
        heist.showSeasonCover();
    } else {
        NamedPopups::queueFirst("HeistSpecialMomentsPopup", {},
                                [&heist] { heist.specialMoments().hasShownSpecialMomentPopup = true; });
    }
}

void loadAndShow(HeistNews news) {
    HeistManager& heist = Singleton::heistManager();
    const auto show = [news] {
        Singleton::skeletonAnimationManager().processLoadedSkeletons();
        if (PopupFlowManager::isHomeInView()) showHeistNews(news);
    };
    if (heist.areHeistAssetsLoaded()) return show();
    heist.enqueueAssets();
    Singleton::assetLoader().loadScenes("heistBadge", show, LoadDelay::None);
}

}  // namespace

// ---- on request ----

void PopupFlowManager::eventPlayPopup(const EventDef& event) {
    // Home's popups tell the player that an event is over. Queues them, unless popups are waiting already.
    if (event.expired || events().isEventComplete(event))
        return FLPopUpManager::queueLength() > 0 ? void() : afterMapReady();
    if (EventManager::eventRequiresUpdate(event)) return Singleton::crmManager().clientUpdate();

    const EventKind& kind = event.kind();
    if (kind.open) return kind.open(event);
    if (kind.home.empty()) return playOnTheMainMap(event);
    if (!kind.offlineNotice.empty()) EventPopup::tellIfOffline(kind.offlineNotice);
    NamedPopups::queueOnce(kind.home, about(event));
}

void StoryPopup::goAndPlay() {
    FLPopUpManager::closeAllPopUps();
    if (const EventDef* beyond = events().eventBeyondTheMap())
        return Singleton::popupFlowManager().eventPlayPopup(*beyond);
    UserUtil::standBefore(Singleton::user().unlockedLevelId());
    bus().send(NotificationType::REQUEST_START_GAME);
}

bool PopupFlowManager::eventIntroPopup(const EventDef& event) {
    if (!event.enabled || event.expired || events().isEventComplete(event) ||
        !Singleton::sessionFlags().minimapCurrentFlow.empty() || EventManager::eventRequiresUpdate(event))
        return false;
    if (event.type == EVENT_TYPE_MYSTERY_BOX) return introduceBoxes(event);
    const std::string introduced = flag(INTRO, event);
    if (event.progress().hasShown(Progress::EXPLAINED) || isOffered(introduced)) return false;

    const EventKind& kind = event.kind();
    if (event.type == EVENT_TYPE_DIZZY_OFF) {  // the event's home popup explains the event
        NamedPopups::queueOnce(kind.home, about(event));
        return false;
    }
    if (kind.introduce) {
        kind.introduce(event);
    } else if (!kind.intro.empty()) {
        offer(introduced, makePopupNamed(kind.intro, about(event)), Place::First);
    } else {
        if (!kind.offlineNotice.empty()) EventPopup::tellIfOffline(kind.offlineNotice);
        if (event.progress().hasShown(flag("intro", event))) return false;
        const std::string own = event.getClass("intro");
        auto popup = own.empty() ? nullptr : makePopupNamed(own, about(event));
        if (!popup && !event.isWeekendLeague()) popup = makePopupNamed(INTRO, about(event));
        if (!offer(introduced, popup)) return false;
    }
    return kind.road != EventKind::Market;  // false for a market: the caller then queues its map
}

bool PopupFlowManager::introduceBoxes(const EventDef& event) {
    const bool explains =
        firstTimeFor(flag("EventInfoPopup", event)) && Progress::markAsShown(event.id, flag("info_", event));
    if (explains) rt::make<EventHelpPopup>(event)->displayPopUp();
    return offerTheTrade(event) || explains;
}

bool PopupFlowManager::offerTheTrade(const EventDef& event) {
    constexpr const char* TRADEOUT = "EventCurrencyTradeoutPopup";
    const std::string trade = flag(TRADEOUT, event);
    if (!event.mysterybox || !event.mysterybox->canTradeOut(EventClock::now()) || isOffered(trade))
        return false;
    EventPopup::afterVignette(event.endVignette, [this, trade, context = about(event)] {
        offer(trade, makePopupNamed(TRADEOUT, context));
    });
    return true;
}

// For players who have some of a box event's currency left, and were not there in its last hours.
bool PopupFlowManager::tradeAfterTheEnd() {
    return std::ranges::any_of(events().getEvents(EVENT_TYPE_MYSTERY_BOX), [this](const EventDef& event) {
        return event.expired && Singleton::user().unlockedLevelId() >= event.minLevel && offerTheTrade(event);
    });
}

void PopupFlowManager::showCheckRewardsPopup(const EventDef& event) {
    if (const std::string own = event.getClass("checkRewards"); !own.empty())
        NamedPopups::display(own, about(event));
}

// ---- after a level ----

bool PopupFlowManager::preTransitionEventPopup() {
    const int queued = FLPopUpManager::queueLength();
    for (const EventDef& event : events().getActiveEventsByPriority({.filterCompleted = true})) {
        // A player who has won every level and asks for the next one comes to this event's home anyway.
        const bool getsThereAnyhow = _playsOn && event.kind().road == EventKind::BeyondTheMap;
        if (const auto showNews = event.kind().showNews)
            showNews(event, !getsThereAnyhow && FLPopUpManager::queueLength() - queued < _room);
    }
    return false;
}

// Called after a win in an event for players who have won every level. If the player has points in the pot of
// The Showboat (`table`), only The Showboat's popup opens.
void PopupFlowManager::preTransitionEventPopup(const LevelResult& won) {
    const EventDef* table = events().runningPot();
    if (table && table->pointCollector && table->pointCollector->totalPoints > 0 &&
        NamedPopups::queue(
            table->getClass("complete"),
            {.eventId = table->id, .levelId = won.level.numericId, .score = won.score, .stars = won.stars}))
        return;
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
            if (FLPopUpManager::queueLength() - queued < _room)  // else the event's badge opens the popup
                showEventEndPopup(event);
    }
    const LocalData data = Singleton::localPersist().localData();  // earlier versions saved prizes there
    if (!data.pendingRewards.empty())
        offer("pendingRewardsVisual", rt::make<FakeClaimPopup>(data.pendingRewards, data.eventTitle));
    checkWeekendLeagueRewards();
    showUnseenPrizes();
    return false;
}

// Shows prizes that the player has not seen, because they were paid while the player was away, or because the
// game was closed before their popup opened. Prizes with the same title share one popup.
void PopupFlowManager::showUnseenPrizes() {
    rt::OrderedMap<std::vector<Prize>> byTitle;
    for (const Prize& prize : UnseenPrizes::all())
        if (!hasItsOwnPopup(prize))
            byTitle[prize.title.empty() ? "success_title" : prize.title].push_back(prize);

    const int queued = FLPopUpManager::queueLength();
    for (const auto& [title, prizes] : byTitle) {
        if (FLPopUpManager::queueLength() - queued >= _room) return;  // the next arrival shows the rest
        Rewards goods;
        for (const Prize& prize : prizes) goods.insert(goods.end(), prize.goods.begin(), prize.goods.end());
        const auto popup = rt::make<FakeClaimPopup>(goods, title);
        popup->setExitCallback([prizes = prizes] { std::ranges::for_each(prizes, noteAsShown); });
        popup->pushToQueue();
    }
}

void PopupFlowManager::showEventEndPopup(const EventDef& event) {
    if (isOffered(flagOfTheEnd(event))) return;
    if (!event.standings())  // without a ranking there is neither a place nor a prize
        return Progress::edit(event.id, [](Progress& progress) { progress.shownCompleted = true; });
    queueEventEndPopup(event.id, 5);
}

void PopupFlowManager::queueEventEndPopup(const std::string& eventId, int retries) {
    const EventDef* event = events().getEvent(eventId);
    if (!event) return;
    if (!event->hasItsNotice()) {
        if (retries > 0) after(1, [this, eventId, retries] { queueEventEndPopup(eventId, retries - 1); });
        return;
    }
    const Rewards rewards =
        checkPendingRewards(eventId)
            ? *EventEndRewardsPopup::pendingRewardsOf(eventId)
            : EventRewardManager::finalResultOf(*event).value_or(EventRewardManager::FinalResult{}).rewards;
    if (rewards.empty()) return endWithoutAPrize(*event);
    const auto queue = [this, event = *event, rewards] {
        if (isHomeInView()) offer(flagOfTheEnd(event), rt::make<EventEndRewardsPopup>(event, rewards));
    };
    const auto component = std::find_if(rewards.rbegin(), rewards.rend(), [](const RewardDef& reward) {
        return reward.type == Rewarder::REWARD_COMPONENT;
    });
    component == rewards.rend() ? queue()
                                : Singleton::mysteryBoxLoaderController().loadSetId(component->asset, queue);
}

// A player without a prize gets no empty popup. If the server has not yet sent the result, the next arrival
// checks again.
void PopupFlowManager::endWithoutAPrize(const EventDef& event) {
    if (Singleton::eventRewardManager().payEnding(event)) EventRewardManager::noteEndingAsShown(event);
}

// ---- the league, boosts, keys and teams ----

void PopupFlowManager::checkWeekendLeagueRewards() {
    if (ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) return;
    const auto isRanked = [](const EventDef& event) {
        return event.isWeekendLeague() && event.pvp && event.pvp->user;
    };
    for (const EventDef& event : events().getConfiguredEvents())
        if (isRanked(event) && event.pvp->user->weekendLeagueDisqualified) offerLeaguePrize(event);
    for (const EventDef& event : events().getEventsWithUnshownEndPopup(EventManager::League::Included))
        if (isRanked(event) && !event.pvp->user->weekendLeagueDisqualified) offerLeaguePrize(event);
}

const EventDef* PopupFlowManager::leagueToExplain() {
    const EventDef* league =
        events().getInTimeEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    const bool canBeJoined =
        league && league->preEvent &&
        !league->preEvent->getPreEventState(*league).hasFlag(PreEventDef::PRE_EVENT_STATE_END);
    return canBeJoined && !league->progress().hasShown(flag("intro", *league)) ? league : nullptr;
}

bool PopupFlowManager::preEventsFTUE() {
    if (const EventDef* league = leagueToExplain())
        return NamedPopups::queueOnce("EventWeekendLeagueHelpPopup", about(*league)) != nullptr;
    return leagueBegins();
}

// Shows the standings to the league's players when a new round has begun.
bool PopupFlowManager::leagueBegins() {
    const EventDef* league =
        events().getActiveEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    if (!league || !league->preEvent || !league->pvp || !league->pvp->user) return false;
    const rt::BitFlag state = league->preEvent->getPreEventState(*league);
    const std::string mark = PreEventDef::roundMark(*league);
    if (!state.hasFlag(PreEventDef::PRE_EVENT_STATE_STARTED) ||
        !state.hasFlag(PreEventDef::PRE_EVENT_STATE_REGISTERED) ||
        league->pvp->user->weekendLeagueDisqualified || league->progress().hasShown(mark))
        return false;
    return NamedPopups::queueOnce(league->getClass("leaderboard"), about(*league),
                                  [id = league->id, mark] { Progress::markAsShown(id, mark); }) != nullptr;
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
    if (!event.hasBoostEnded() || Singleton::localPersist().localData().pendingPopups[mark].toBool())
        return false;
    const auto note = [mark] {
        Singleton::localPersist().edit([&mark](LocalData& data) { data.pendingPopups.set(mark, true); });
    };
    return NamedPopups::queueOnce("CollectionPurchaseBoostPopup", about(event), note) != nullptr;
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
    if (!node || Singleton::user().getKeyTotalAmount(map->id) < node->currencyAmount) return false;
    if (eventIntroPopup(*map)) return true;  // the introduction also leads to the map
    return offer(POPUP, makePopupNamed(POPUP, about(*map)));
}

bool PopupFlowManager::timesUpPopup() {
    if (EventPopup::tellIfOffline("event_generic_goonline", "connect_button_label")) return false;
    const EventDef* teams = events().getActiveEvent(EVENT_TYPE_TEAM_VS_TEAM);
    if (teams && !events().teamVsTeamFlowManager(*teams).timesUpShown && !events().isRoundValid(*teams))
        NamedPopups::queue("EventTeamTimesUpPopup", about(*teams));
    return false;
}

// ---- the heist ----

void HeistManager::showSeasonCover() const {
    const auto show = [] {
        if (PopupFlowManager::isHomeInView() && !FLPopUpManager::hasPopupInQueue("HeistSeasonPopup"))
            NamedPopups::queueFirst("HeistSeasonPopup");
    };
    CollectionsAssetLoader::instance().loadCollectiblesSprites(show,
                                                               getCurrentEventFeaturedComponentRewards());
}

bool PopupFlowManager::heistPopup() {
    HeistManager& heist = Singleton::heistManager();
    if (heist.hasSavedRun() && !heist.isHeistActive()) heist.settleWonRun();  // the heist is over
    if (!heist.isHeistActive() && !heist.isWinPopupOwed()) return false;
    if (heist.isWinPopupOwed())
        NamedPopups::queue("HeistEndWinPopup");
    else if (heist.hasSavedRun())
        NamedPopups::queue("HeistPlayPopup");
    return true;
}

bool PopupFlowManager::heistIntroduction() {
    if (!Singleton::heistManager().isNew()) return false;
    loadAndShow(HeistNews::Introduction);
    return true;
}

bool PopupFlowManager::heistSpecialPopups() {
    HeistManager& heist = Singleton::heistManager();
    if (!heist.isHeistActive() || heist.isNew()) return false;
    if (heist.heistConfigVO()->showSeasonCoverOnMap && !heist.lastSeasonCoverViewed())
        loadAndShow(HeistNews::SeasonCover);
    else if (heist.specialMoments().isSpecialMoment() && !heist.specialMoments().hasShownSpecialMomentPopup)
        loadAndShow(HeistNews::SpecialMoment);
    else
        return false;
    return true;
}

}  // namespace game
