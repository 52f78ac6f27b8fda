#include "features/level/screen/ConfirmQuitGamePopUp.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/boosters/BoosterManager.h"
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
    const EventDef* event = Singleton::eventManager().getEvent(eventId);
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

std::string ConfirmQuitGamePopUp::whatItCosts() const {
    if (!_yes) return {};
    const char* heart = EventParts::starsAreAtStake() ? "quit_costs_heart_and_try" : "quit_costs_heart";
    std::string costs = _heartSprite->visible() ? localized(heart)
                        : _keySprite->visible() ? localized("rus_gate")
                        : _trySprite->visible() ? localized("quit_costs_try")
                                                : "";
    const auto add = [&costs](std::string_view key) {
        costs.append(costs.empty() ? "" : "\n").append(localized(key));
    };
    if (BoosterManager::instance().preGameBoostersSpent > 0) add("quit_costs_boosters");
    if (EventParts::winsAtStake() > 0) add("rus_streak");
    return costs;
}

void ConfirmQuitGamePopUp::init() {
    UIBuilderPopup::init();
    _heartSprite->setVisible(_yes && RoundRecord::current().costAHeart);
    _keySprite->setVisible(_yes && RoundRecord::current().keys > 0);
    _trySprite->setVisible(_yes && !_heartSprite->visible() && EventParts::starsAreAtStake());
    _costText->setText(whatItCosts());
    if (!_yes) _yes = [] { rt::runtime().quit(); };

    tap(_closeButton, [this] { closePopUp(); });
    tap(_resumeButton, [this] { closePopUp(); });
    tap(_quitButton, [this] { closeThen([yes = _yes, eventId = _eventId] { confirm(yes, eventId); }); });
}

}  // namespace game
