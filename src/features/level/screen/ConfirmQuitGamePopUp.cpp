#include "features/level/screen/ConfirmQuitGamePopUp.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/popups/events/EventParts.h"
#include "runtime/Runtime.h"
#include "services/player/RoundRecord.h"
#include "ui/popups/NamedPopups.h"

namespace game {

static const PopupClasses::Entry ENTRY{ConfirmQuitGamePopUp::NAME, [](const PopupContext& context) {
                                           return rt::make<ConfirmQuitGamePopUp>(context.onConfirm,
                                                                                 context.eventId);
                                       }};

// A player with a high rollers' pot would lose that too, and is asked a second time.
static void confirm(const std::function<void()>& yes, const std::string& eventId) {
    const EventDef* event = Singleton::eventManager().getActiveEventById(eventId);
    const bool potIsAtStake = event && event->kind().stake == EventKind::Pot && event->pointCollector;
    if (potIsAtStake && NamedPopups::display("HighRollersQuitPopup", {.eventId = eventId, .onConfirm = yes}))
        return;
    yes();
}

void ConfirmQuitGamePopUp::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("button_close", _closeButton);
    b.need("Resume_button", _resumeButton);
    b.need("Quit_button", _quitButton);
    b.need("heartSprite", _heartSprite);
    b.need("costText", _costText);
    b.need("keySprite", _keySprite);
    b.need("trySprite", _trySprite);
}

void ConfirmQuitGamePopUp::init() {
    UIBuilderPopup::init();
    const auto tellTheCost = [this, isInALevel = bool(_yes)] {
        _heartSprite->setVisible(isInALevel && RoundRecord::current().costAHeart);
        _keySprite->setVisible(isInALevel && RoundRecord::current().keys > 0);
        _trySprite->setVisible(isInALevel && !_heartSprite->visible() && EventParts::starsAreAtStake());
        _costText->setText(isInALevel ? EventParts::costOfLeaving() : "");
    };
    tellTheCost();
    every(1, tellTheCost);  // an event may end meanwhile
    if (!_yes) _yes = [] { rt::runtime().quit(); };

    tap(_closeButton, [this] { closePopUp(); });
    tap(_resumeButton, [this] { closePopUp(); });
    tap(_quitButton, [this] { closeThen([yes = _yes, eventId = _eventId] { confirm(yes, eventId); }); });
}

}  // namespace game
