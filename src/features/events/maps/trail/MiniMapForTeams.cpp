// What a team event adds to its trail: both teams' scores, and the end of the round.
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/contests/views/EventTeamScoreView.h"
#include "features/events/maps/trail/MiniMapDisplayPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "services/bus/EventNotifications.h"
#include "services/player/ServerTimeManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

// Shows the "time's up" popup after a round, even if the map has closed by then.
class TimesUpCall : public rt::Object {
public:
    static constexpr rt::Name NAME = "TimesUpCall";
    void soon() {
        after(2, [] { Singleton::popupFlowManager().timesUpPopup(); });
    }
};

}  // namespace

void MiniMapDisplayPopup::initTeams() {
    _watchingRound = on(bus(), NotificationType::TVT_ROUND_END, [this] { checkRound(); });
    if (const auto& rounds = _event.roundsModule; rounds && _timerText) {
        Singleton::eventManager().endTimer(*_timerText, _event.id);
        _roundCountdown =
            rt::make<TextFieldTimerUtil>(rt::Milliseconds(rounds->getRoundEndTime(rounds->currentRound())),
                                         Singleton::serverTimeManager());
        _roundCountdown->addTextField(*_timerText);
    }
    UserEventProgressVO::edit(_event.id, [](auto& progress) { progress.tvtEndOfLevel = false; });
    loadScores();
}

void MiniMapDisplayPopup::loadScores() {
    const EventDef* event = Singleton::eventManager().getEvent(_event.id);
    if (!event || !event->tvt) return;
    if (rt::DisplayObject* earlier = _scorePosition->childByName("scores")) earlier->dispose();
    const auto view = rt::make<EventTeamScoreView>(*event);
    view->setName("scores");
    view->fillPlace(*_scorePosition);
}

void MiniMapDisplayPopup::checkRound() {
    if (!_watchingRound.active()) return;
    const EventManager& events = Singleton::eventManager();
    const EventDef* event = events.getEvent(_event.id);
    if (!Singleton::networkAvailable()) {
        _watchingRound.cancel();
        onExit();
        return rt::make<GenericPopup>(localized("no_internet_connection_title"),
                                      localized("event_generic_goonline"), localized("connect_button_label"))
            ->insertFirstInQueue();
    }
    if (!event || !event->enabled) return;
    const bool roundIsOver =
        !event->expired && !events.isRoundValid(*event) && !events.isEventComplete(*event);
    if (!roundIsOver && event->endTime >= EventClock::now()) return;

    _watchingRound.cancel();
    if (roundIsOver) Singleton::service<TimesUpCall>().soon();
    if (Singleton::appInBackground())
        once(bus(), NotificationType::ACTIVATE, [this] { onExit(); });
    else
        onExit();
}

}  // namespace game
