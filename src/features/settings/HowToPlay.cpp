#include "features/settings/HowToPlay.h"

#include "features/tutorial/FtueLocator.h"
#include "features/tutorial/cards/CardKind.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {
namespace {

struct Card {
    int level = 0;
    rt::Ref<BaseUIBuilderPopup> popup;
};

Card firstCardAfter(int level) {
    while (++level <= Singleton::user().unlockedLevelId()) {
        const auto popup = FtueLocator::getFTUE(level, FtueLocator::Mode::HowToPlay);
        if (popup && popup->getPopupName().text() != AWARD_CARD)  // it announces a gift and teaches nothing
            return {level, popup};
    }
    return {};
}

}  // namespace

HowToPlay& HowToPlay::instance() {
    return Singleton::service<HowToPlay>();
}

bool HowToPlay::hasCards() {
    return bool(firstCardAfter(0).popup);
}

void HowToPlay::init() {
    closeAll();
    _level = 0;
    _replay.on(bus(), NotificationType::FTUE_POPUP_BUTTON_TRIGGERED, [this] { onNext(); });
    _replay.on(bus(), NotificationType::FTUE_POPUP_EXIT_TRIGGERED, [this] { closeAll(); });
    onNext();
}

void HowToPlay::onNext() {
    const Card next = firstCardAfter(_level);
    _level = next.level;
    _card = next.popup;
    if (next.popup)
        next.popup->displayPopUp();
    else
        _replay.end();
}

void HowToPlay::closeAll() {
    _replay.end();
    std::exchange(_card, nullptr).with([](BaseUIBuilderPopup& card) { card.closePopUp(); });
}

}  // namespace game
