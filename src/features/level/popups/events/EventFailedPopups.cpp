#include "features/level/popups/events/EventFailedPopups.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/events/EventParts.h"
#include "services/bus/EventNotifications.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

constexpr std::string_view PLACEMENT = "TryAgain";

template <class Popup> rt::Ref<BaseUIBuilderPopup> makeFrom(const PopupContext& context) {
    return rt::make<Popup>(LevelPopup::levelOf(context), context.eventId);
}

const PopupClasses::Entry ENTRIES[] = {{TerritoryLevelFailedPopup::NAME, makeFrom<TerritoryLevelFailedPopup>},
                                       {TvtLevelFailedPopup::NAME, makeFrom<TvtLevelFailedPopup>},
                                       {BnBLevelFailedPopup::NAME, makeFrom<BnBLevelFailedPopup>}};

std::string layoutOf(const std::string& eventId, std::string_view otherwise) {
    const EventDef* event = Singleton::eventManager().getEvent(eventId);
    return event ? event->layoutOf("failed", otherwise) : std::string(otherwise);
}

// The text about the gate that has shut. Empty if the player needs more keys: the layout already says that.
std::string_view newsOfTheGate(const std::string& eventId) {
    const EventDef* map = Singleton::eventManager().getEvent(eventId);
    if (!map || !map->minimap) return {};
    if (EventClock::isOver(*map)) return "event_team_result";
    const EventGoalDef* gate =
        Singleton::eventManager().minimapEventLevelFlowManager(*map).getCurrentGoalDef();
    const bool hasKeys = gate && Singleton::user().getKeyTotalAmount(eventId) >= gate->currencyAmount;
    return hasKeys ? "event_relocked_body_keys" : "";
}

// Opens the event's map, or home if the event is gone.
void returnTo(const std::string& eventId) {
    EventManager& events = Singleton::eventManager();
    const EventDef* event = events.getEvent(eventId);
    event ? events.mapFlowOf(*event).showMapPopup() : bus().send(NotificationType::EXIT_GAME);
}

}  // namespace

// ---- territory ----

TerritoryLevelFailedPopup::TerritoryLevelFailedPopup(LevelDef level, std::string eventId)
    : LevelFailedBasePopup(std::move(level), eventId, NAME) {
    _layoutName = layoutOf(eventId, "territory_event_failed_popup");
}

void TerritoryLevelFailedPopup::bind(rt::Binder& b) {
    LevelFailedBasePopup::bind(b);
    b.need("spidersContainer", _spidersContainer);
}

void TerritoryLevelFailedPopup::init() {
    LevelFailedBasePopup::init();
    EventParts::showSpidersInSeason(_spidersContainer);
}

void TerritoryLevelFailedPopup::onGreenBtnClick() {
    event() && EventParts::isStillOn(*event()) ? LevelFailedBasePopup::onGreenBtnClick() : leaveForTheMap();
}

void TerritoryLevelFailedPopup::onExit() {
    afterInterstitial(PLACEMENT, [this] { leaveForTheMap(); });
}

void TerritoryLevelFailedPopup::leaveForTheMap() {
    if (isLeaving()) return;
    _forceExit = !event() || EventClock::isOver(*event());
    if (_forceExit) return closePopUp();
    closePopUp(
        [eventId = event()->id] { NamedPopups::queueFirst("TerritoryDisplayPopup", {.eventId = eventId}); });
}

// ---- teams ----

TvtLevelFailedPopup::TvtLevelFailedPopup(LevelDef level, std::string eventId)
    : LevelFailedBasePopup(std::move(level), eventId, NAME) {
    _backKey = BackKey::Closes;
    _layoutName = layoutOf(eventId, "team_event_failed_popup");
}

TvtLevelFailedPopup::~TvtLevelFailedPopup() = default;

void TvtLevelFailedPopup::bind(rt::Binder& b) {
    LevelFailedBasePopup::bind(b);
    b.need("image", _image);
}

void TvtLevelFailedPopup::init() {
    LevelFailedBasePopup::init();
    if (!event() || !event()->tvt || event()->tvt->opponentsIds.empty()) return;
    if (const EventDef::Team* rivals = EventParts::teamOf(*event(), event()->tvt->opponentsIds.back()))
        _image->setTexture(texture(rivals->preGame), rt::Image::Fit::KeepSize);
}

void TvtLevelFailedPopup::initTimerText() {
    if (event() && _timerText) _countdown = EventParts::countDownTheRound(*event(), *_timerText);
}

void TvtLevelFailedPopup::onExitClick() {
    if (isLeaving()) return;
    if (!event()) return closePopUp();
    _forceExit = event()->expired;
    closePopUp([eventId = event()->id, isOver = _forceExit] {
        EventManager& events = Singleton::eventManager();
        if (!isOver) return returnTo(eventId);
        if (const EventDef* ended = events.getEvent(eventId)) events.mapFlowOf(*ended).exitFlow();
    });
}

// ---- keys ----

BnBLevelFailedPopup::BnBLevelFailedPopup(LevelDef level, std::string eventId)
    : LevelPopup(NAME, layoutOf(eventId, "bnb_event_relocked_popup"), std::move(level), BackKey::Ignored),
      _eventId(eventId) {}

void BnBLevelFailedPopup::bind(rt::Binder& b) {
    LevelPopup::bind(b);
    b.need("nextButton", _nextButton);
    b.maybe("bodyText", _bodyText);
}

void BnBLevelFailedPopup::init() {
    LevelPopup::init();
    ++Singleton::user().losePopupSeenInSession;
    const auto tellTheNews = [this] {
        const std::string_view news = newsOfTheGate(_eventId);
        if (_bodyText && !news.empty()) _bodyText->setText(localized(news));
    };
    tellTheNews();
    on(bus(), NotificationType::EVENT_EXPIRED, tellTheNews);
    watchTheEvent();
    prepareInterstitial(PLACEMENT);
    tap(_nextButton, [this] {
        afterInterstitial(PLACEMENT, [this] {
            if (!beginLeaving()) return;
            closePopUp();
            returnTo(_eventId);
        });
    });
}

}  // namespace game
