#include "features/promotions/DeepLink.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/popups/RacePopups.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/story/Narrative.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

// Returns the text up to the next separator, and removes both from `rest`.
std::string_view takeUpTo(char separator, std::string_view& rest) {
    const std::string_view taken = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(rest.size(), taken.size() + 1));
    return taken;
}

void openEvent(std::string_view type) {
    PopupFlowManager& popups = Singleton::popupFlowManager();
    const EventDef* event = Singleton::eventManager().getActiveEvent(type);
    if (event && !popups.eventIntroPopup(*event)) popups.eventPlayPopup(*event);
}

void openWeekendLeague() {
    const EventManager& events = Singleton::eventManager();
    const EventDef* league = events.getWeekendLeague();
    if (!league) return;
    NamedPopups::queueOnce(events.isActive(league->id) ? league->getClass("leaderboard")
                                                       : "WeekendLeaguePreEventPopup",
                           {.eventId = league->id});
}

void openRace() {
    if (!RaceEventSetup::isActiveAndLoaded()) return;
    const bool racing = RaceEventPersistence::getInstance().isRoundActive();
    if (!racing && !RaceEventSetup().canBeginARound()) return;  // the race is over: no new round begins
    if (FLPopUpManager::hasPopupInQueue(racing ? RaceEventMainPopup::NAME : RaceEventStartRacePopup::NAME))
        return;
    if (racing)
        RaceEventMainPopupFactory().getMainPopup()->pushToQueue();
    else
        rt::make<RaceEventStartRacePopup>(RaceEventStartRacePopup::Streak::IfWon)->pushToQueue();
}

void openSeasonalStory() {
    const SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    if (story.isCurrentSeasonalSeasonActiveAndLoaded())
        NamedPopups::queueOnce(story.isFTUEShown() ? "NarrativeQuestMainPopup"
                                                   : "NarrativeSeasonalStartPopup");
}

}  // namespace

DeepLinkCommand& DeepLinkCommand::getInstance() {
    return Singleton::service<DeepLinkCommand>();
}

void DeepLinkCommand::init(std::string_view link) {
    _hasToProcess = true;
    _waitingSince.reset();
    _state = rt::Value::object();
    takeUpTo('?', link);
    for (std::string_view query = takeUpTo('?', link); !query.empty();) {
        std::string_view pair = takeUpTo('&', query);
        const bool hasValue = pair.find('=') != pair.npos;
        const std::string_view name = takeUpTo('=', pair);
        _state.set(name, hasValue ? rt::Value(takeUpTo('=', pair)) : nullptr);
    }
}

// A contest that the server has only just sent begins when home loads next, usually within a minute, so its
// link waits. After a longer wait the player has moved on, and the popup would come as a surprise.
bool DeepLinkCommand::shouldProcess() {
    constexpr rt::Milliseconds LONGEST_WAIT = 5 * 60'000;
    const rt::Milliseconds now = rt::sinceStart();
    const std::string type = getValue(DeepLinkConst::EVENT);
    const EventManager& events = Singleton::eventManager();
    const bool willBegin =
        EventKind::of(type).opensByLink && !events.getActiveEvent(type) && events.getInTimeEvent(type);
    if (willBegin && !_waitingSince) _waitingSince = now;
    if (_waitingSince && now > *_waitingSince + LONGEST_WAIT) _hasToProcess = false;
    return _hasToProcess && !willBegin;
}

std::unique_ptr<IActionProcessor> DeepLinkActionProcessorFactory::getProcessor(std::string_view action) {
    return action == DeepLinkConst::ACTION_OPEN_EVENT ? std::make_unique<DeepLinkEventProcessor>() : nullptr;
}

void DeepLinkEventProcessor::process(const rt::Value& params) {
    const std::string_view code = params[DeepLinkConst::EVENT].text();
    if (EventKind::of(code).opensByLink) openEvent(code);
    if (code == EventTypes::EVENT_SUBTYPE_WEEKEND_LEAGUE) openWeekendLeague();
    if (code == EventTypes::EVENT_TYPE_RACE_EVENT) openRace();
    if (code == EventTypes::EVENT_TYPE_SEASONAL_NARRATIVE) openSeasonalStory();
}

}  // namespace game
