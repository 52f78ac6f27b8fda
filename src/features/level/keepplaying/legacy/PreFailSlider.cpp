#include "features/level/keepplaying/legacy/PreFailSlider.h"

#include "board/session/GameController.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "features/promotions/CriteriaManager.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {

PreFailSlider::PreFailSlider(const LevelDef& level)
    : OutOfMovesPopup(NAME, checkModifiedLayout(POPUP_NAME_PREFAIL).value_or("outofmoves_layout"), level) {}

void PreFailSlider::bind(rt::Binder& b) {
    OutOfMovesPopup::bind(b);
    _pieces.bind(b);
    b.maybe("signContainer", _signContainer);
    b.maybe("pieceContainer", _pieceContainer);
}

void PreFailSlider::init() {
    OutOfMovesPopup::init();
    if (hasHelicopter()) _preFailLayoutName = "outofmoves_zivuzodedu_item";
    _pieces.show(GoalPieces::leftOn(Singleton::gameController().board(), _levelDef.mode), _signContainer);
    if (setBackground()) dressGoals(_pieceContainer);
}

void PreFailSlider::addListeners() {
    OutOfMovesPopup::addListeners();
    listenToVideoButtons();
}

void PreFailSlider::onExit() {
    if (isLeaving()) return;
    const rt::Ref<BaseUIBuilderPopup> confirmation = makeConfirmation();
    if (!confirmation) return OutOfMovesPopup::onExit();
    closePopUp();
    confirmation->displayPopUp();
}

rt::Ref<BaseUIBuilderPopup> PreFailSlider::makeConfirmation() const {
    const EventManager& events = Singleton::eventManager();
    const User& user = Singleton::user();
    const int levelId = _levelDef.numericId;
    const EventDef* event = events.flowEvent();
    if (!event) event = events.getValidActiveEventForLevel(_levelDef, user.unlockedLevelId());
    if (!event && !_levelDef.source.empty()) event = events.getEvent(_levelDef.source);

    if (event && !event->expired) {
        if ((events.flowEvent() && event->kind().isForTeams()) || event->eoc ||
            (event->pointCollector && event->kind().stake == EventKind::Pot))
            return makePopupNamed(event->getClass("areyousure"), {.eventId = event->id, .levelId = levelId});
        if (event->territory)
            return rt::make<AreYouSurePopup>(levelId, event->id, "territory_event_areyousure_popup");
        if (!event->winstreak) return nullptr;
    }
    const bool firstTryAtStake =
        Singleton::criteriaManager().isValidCriteria("features", "firstTryWin").toBool() &&
        user.getLevelValue("statsFirstWinAttempt", levelId) == 0 &&
        user.getLevelValue("statsAttempts", levelId) < 3;
    if (!firstTryAtStake) return nullptr;
    return rt::make<AreYouSurePopup>(levelId, event ? event->id : "", "first_try_are_you_sure_popup");
}

}  // namespace game
