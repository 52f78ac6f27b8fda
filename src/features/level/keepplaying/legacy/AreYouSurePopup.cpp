#include "features/level/keepplaying/legacy/AreYouSurePopup.h"

#include "features/events/EventManager.h"
#include "features/level/popups/events/EventParts.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {

static const PopupClasses::Entry ENTRY{
    AreYouSurePopup::NAME, [](const PopupContext& context) {
        constexpr std::string_view USUAL = "territory_event_areyousure_popup";
        const EventDef* event = Singleton::eventManager().getEvent(context.eventId);
        return rt::make<AreYouSurePopup>(context.levelId, context.eventId,
                                         event ? event->layoutOf("areyousure", USUAL) : std::string(USUAL));
    }};

AreYouSurePopup::AreYouSurePopup(int levelId, std::string eventId, std::string_view layoutName,
                                 rt::Name popupName)
    : OutOfMovesPopup(popupName, layoutName, levelOf({.levelId = levelId})), _eventId(std::move(eventId)) {}

AreYouSurePopup::~AreYouSurePopup() = default;

const EventDef* AreYouSurePopup::event() const {
    return Singleton::eventManager().getEvent(_eventId);
}

void AreYouSurePopup::bind(rt::Binder& b) {
    OutOfMovesPopup::bind(b);
    b.maybe("text_header", _text_header);
    b.maybe("title", _title);
    b.maybe("description", _description);
    b.maybe("score", _score);
    b.maybe("lose", _lose);
    b.maybe("points_text", _points_text);
    b.maybe("team_image", _team_image);
    b.maybe("timerText", _timerText);
    b.maybe("button_close", _button_close);
    b.maybe("helpButton", _helpButton);
    b.maybe("spidersContainer", _spidersContainer);
    b.maybe("firstTryContainer", _firstTryContainer);
    b.maybe("secondTryContainer", _secondTryContainer);
    b.maybe("firstTryText", _firstTryText);
}

void AreYouSurePopup::init() {
    OutOfMovesPopup::init();
    if (_text_header) _text_header->setText(localized("event_generic_areyousure"));
    if (_title) _title->setText(localized("event_team_giveup"));
    if (_description) _description->setText(localized("event_team_goback"));
    tap(_helpButton, [this] { onHelp(); });
    EventParts::showSpidersInSeason(_spidersContainer);
    if (_firstTryContainer && _secondTryContainer && _firstTryText) showTheTry();
    if (!event()) return;

    if (_score && event()->minimap && !RoundRecord::current().event.empty())
        _score->setText(EventParts::prizeOfTheNode(*event()));
    if (_timerText && event()->roundsModule)
        _timerUtil = EventParts::countDownTheRound(*event(), *_timerText);
    else
        startEventTimer(event(), _timerText);
}

void AreYouSurePopup::showTheTry() {
    const int attempt = Singleton::user().getLevelValue("statsAttempts", _levelDef.numericId);
    if (attempt != 1 && attempt != 2) return;
    _firstTryText->setText(localized(attempt == 1 ? "first_try_win_av" : "second_try_win_av"));
    (attempt == 1 ? _secondTryContainer : _firstTryContainer)->setVisible(false);
}

void AreYouSurePopup::addListeners() {
    OutOfMovesPopup::addListeners();
    tap(_button_close, [this] { onExit(); });
    listenToVideoButtons();
}

}  // namespace game
