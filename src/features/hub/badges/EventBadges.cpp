// The badge of each kind of live event. Only EventBadgeFactory makes them.
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "features/quests/GenericQuestManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/EventNotifications.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace BadgesTypes;
using Scheduler = rt::Ref<BadgesScheduler>;

// Unlike the badges of other contests, this one leaves as soon as the event ends. A new badge pays the prize
// when the player next comes home.
class PvPBadge : public PvPBaseBadge {
public:
    PvPBadge(const EventDef& event, Scheduler scheduler) : PvPBaseBadge(BADGE_TYPE_PVP, event, scheduler) {}

    void init() override { EventBaseBadge::init(); }

private:
    void onClickPopup() override { EventBaseBadge::onClickPopup(); }
    void onTimeExpires() override { outAnimation(); }
};

// After the event's end the badge stays for a player who has scored, so that they can collect the prize.
class ScoredEventBadge : public EventBaseBadge {
protected:
    using EventBaseBadge::EventBaseBadge;

    void onTimeExpires() override {
        if (_eventDef.progress().getScoreForEvent(_eventDef.type) <= 0) return outAnimation();
        clearTimer();
        useCheckMark(When::Direct);
    }
};

class TvTBadge : public ScoredEventBadge {
public:
    TvTBadge(const EventDef& event, Scheduler scheduler)
        : ScoredEventBadge(BADGE_TYPE_TVT, event, scheduler) {}

    void init() override {
        ScoredEventBadge::init();
        on(bus(), NotificationType::TVT_ROUND_END, [this] { useNotificationMark(When::Direct); });
        if (getTimeLeft() > 0) return;
        const bool hasWon = latest().tvt && latest().tvt->isWinning();
        hasWon ? useCheckMark() : useNotificationMark();
    }

private:
    // The teams' scores are only known online. An offline player is told so, and the badge returns later.
    void showRewards() override {
        if (!Singleton::networkAvailable())
            return rt::make<GenericPopup>(localized("no_internet_connection_title"),
                                          localized("event_generic_goonline"),
                                          localized("connect_button_label"))
                ->displayPopUp();
        tellTheEndOfTheContest();
    }
};

class CollectionsBadge : public PvPBaseBadge {
public:
    CollectionsBadge(const EventDef& event, Scheduler scheduler)
        : PvPBaseBadge(BADGE_TYPE_COLLECTIONS, event, scheduler) {}

    void placeBadge(bool animateIn) override {
        PvPBaseBadge::placeBadge(animateIn);
        const UserEventProgressVO saved = _eventDef.progress();
        const int gain = int(saved.pvpScore - saved.previousProgress);
        if (!Singleton::user().wonLastLevel() || gain <= 0 || !_eventDef.getQuest()) return;
        floatGain(GenericQuestManager::getIconTexture(*_eventDef.getQuest()), gain);
        UserEventProgressVO::edit(_eventDef.id,
                                  [](auto& progress) { progress.previousProgress = progress.pvpScore; });
    }
};

class HighRollersBadge : public PvPBaseBadge {
public:
    HighRollersBadge(const EventDef& event, Scheduler scheduler)
        : PvPBaseBadge(BADGE_TYPE_HR, event, scheduler) {}

    void placeBadge(bool animateIn) override {
        PvPBaseBadge::placeBadge(animateIn);
        const int gain = _eventDef.progress().lastProgressShown;
        if (gain <= 0) return;
        UserEventProgressVO::edit(_eventDef.id, [](auto& progress) { progress.lastProgressShown = 0; });
        floatGain("high_roller_event_collection_icon", gain);
    }
};

// A badge that is made during registration counts down to the end of registration.
class WLBadge : public PvPBaseBadge {
public:
    WLBadge(const EventDef& event, Scheduler scheduler)
        : PvPBaseBadge(BADGE_TYPE_WL, event, scheduler),
          _endTime(event.preEvent && event.preEvent->endTime > rt::now() ? event.preEvent->endTime
                                                                         : event.endTime) {}

    void init() override {
        PvPBaseBadge::init();
        if (stateHas(PreEventDef::PRE_EVENT_STATE_ENOUGH_KEYS) && !hasStarted()) useNotificationMark();
        if (isPlaying() && !latest().progress().hasShown(PreEventDef::roundMark(_eventDef)))
            useNotificationMark();
        // An eliminated player without a score gets no prize and no popup, so the badge shows a mark instead.
        if (isOut() && latest().pvp->user->score() == 0 && !latest().progress().hasShown(OUT))
            useNotificationMark();
    }
    double getTimeLeft() const override { return _endTime - rt::now(); }
    void onBadgeClicked() override {
        turnOffMarks();
        setLoadComponentsAssets();
        trackBadgeClick();
        const PopupContext about{.eventId = _eventDef.id};
        if (isOut()) UserEventProgressVO::markAsShown(_eventDef.id, OUT);
        if (isPlaying()) UserEventProgressVO::markAsShown(_eventDef.id, PreEventDef::roundMark(_eventDef));
        if (hasStarted()) {
            NamedPopups::display(_eventDef.getClass("leaderboard"), about);
        } else if (isExplained()) {
            NamedPopups::display(REGISTRATION, about);
        } else {
            NamedPopups::queue("EventWeekendLeagueHelpPopup", about);
            NamedPopups::queue(REGISTRATION, about);
        }
    }

private:
    static constexpr std::string_view REGISTRATION = "WeekendLeaguePreEventPopup";
    static constexpr const char* OUT = "out";

    bool stateHas(rt::BitFlag::Flags flag) const {
        return _eventDef.preEvent && _eventDef.preEvent->getPreEventState(latest()).hasFlag(flag);
    }
    bool hasStarted() const { return !_eventDef.preEvent || stateHas(PreEventDef::PRE_EVENT_STATE_STARTED); }

    bool isPlaying() const {
        return stateHas(PreEventDef::PRE_EVENT_STATE_STARTED) &&
               stateHas(PreEventDef::PRE_EVENT_STATE_REGISTERED) && !isOut();
    }

    // True if the player has seen the introduction, or registration is over.
    bool isExplained() const {
        return stateHas(PreEventDef::PRE_EVENT_STATE_END) ||
               latest().progress().hasShown(std::string("intro").append(_eventDef.id));
    }

    // True if the player did not register in time.
    bool isClosed() const {
        return stateHas(PreEventDef::PRE_EVENT_STATE_END) &&
               !stateHas(PreEventDef::PRE_EVENT_STATE_REGISTERED);
    }
    bool isOut() const {
        const EventDef& league = latest();
        return league.pvp && league.pvp->user && league.pvp->user->weekendLeagueDisqualified;
    }
    std::string timeText(double secondsLeft) const override {
        if (isClosed()) return localized("weekend_league_closed");
        return isOut() ? localized("weekend_league_out") : PvPBaseBadge::timeText(secondsLeft);
    }
    double getTimeToHurry() const override {
        return isClosed() || isOut() ? 0 : PvPBaseBadge::getTimeToHurry();
    }

    const double _endTime;
};

class DizzyOffBadge : public ScoredEventBadge {
public:
    DizzyOffBadge(const EventDef& event, Scheduler scheduler)
        : ScoredEventBadge(BADGE_TYPE_DIZZY_OFF, event, scheduler) {}

    void init() override {
        ScoredEventBadge::init();
        if (getTimeLeft() < 0) useCheckMark();
    }

private:
    void onClickPopup() override { NamedPopups::display("EventHelpPopup", {.eventId = _eventDef.id}); }
    void onClickTimeExpired() override {
        FLPopUpManager::clearQueue();
        Singleton::eventRewardManager().checkForEventRewards(latest());
        tellTheEndOfTheContest();
        layout().setVisible(false);
        onBadgeOut();
    }
    void onBadgeOut() override {
        ScoredEventBadge::onBadgeOut();
        bus().send(NotificationType::UPDATE_DIZZYOFF_BUTTON);
    }
};

class FoodTruckWarsBadge : public EventBaseBadge {
public:
    FoodTruckWarsBadge(const EventDef& event, Scheduler scheduler)
        : EventBaseBadge(BADGE_TYPE_FOOD_TRUCK_WARS, event, scheduler) {}

    void init() override {
        EventBaseBadge::init();
        const auto isTheRivals = [](const rt::Value& node) { return node["owner"] == 0; };
        if (const auto nodes = _eventDef.progress().territoryNodes; std::ranges::any_of(nodes, isTheRivals))
            useNotificationMark();
    }

private:
    void setLoadComponentsAssets() const override {
        Singleton::mysteryBoxLoaderController().unloadAllSets();
        if (!_eventDef.territory) return;
        for (const std::vector<EventGoalDef>& round : _eventDef.territory->roundGoals)
            for (const EventGoalDef& goal : round) loadComponentAssets(goal);
    }
};

class WnWBadge : public MiniMapBaseBadge {
public:
    WnWBadge(const EventDef& event, Scheduler scheduler)
        : MiniMapBaseBadge(BADGE_TYPE_WNW, event, scheduler) {}
};

class BnBBadge : public MiniMapBaseBadge {
public:
    BnBBadge(const EventDef& event, Scheduler scheduler)
        : MiniMapBaseBadge(BADGE_TYPE_BNB, event, scheduler) {}

    void placeBadge(bool animateIn) override {
        MiniMapBaseBadge::placeBadge(animateIn);
        const User& user = Singleton::user();
        if (user.wonLastLevel() && user.lastLevelEarnedStars > 0)
            floatGain("event2_key", user.lastLevelEarnedStars);
    }
};

template <class Badge> rt::Ref<IBadge> make(const EventDef& event, Scheduler scheduler) {
    return rt::make<Badge>(event, std::move(scheduler));
}

const EventBadgeFactory::Classes::Entry ENTRIES[] = {
    {BADGE_TYPE_PVP, make<PvPBadge>},
    {BADGE_TYPE_TVT, make<TvTBadge>},
    {BADGE_TYPE_COLLECTIONS, make<CollectionsBadge>},
    {BADGE_TYPE_HR, make<HighRollersBadge>},
    {"PVPWL", make<WLBadge>},
    {BADGE_TYPE_DIZZY_OFF, make<DizzyOffBadge>},
    {BADGE_TYPE_FOOD_TRUCK_WARS, make<FoodTruckWarsBadge>},
    {EventTypes::EVENT_TYPE_LIMITED_TIME_MINIMAP, make<WnWBadge>},
    {"LTMBnB", make<BnBBadge>}};

}  // namespace
}  // namespace game
