#include "features/settings/HowToPlay.h"

#include "features/tutorial/FtueLocator.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {
namespace {

constexpr rt::Name FREE_BOOSTERS_CARD = "AwardBoostersFtue";  // a gift is given once

struct Card {
    int level = 0;
    rt::Ref<BaseUIBuilderPopup> popup;
};

Card firstCardAfter(int level) {
    while (++level <= Singleton::user().currentMapLevel()) {
        const LevelDef* definition = BootstrapConfig::getLevelDictionary().find(level);
        if (!definition) continue;
        const auto popup =
            Singleton::service<FtueLocator>().getFTUE(*definition, FtueLocator::Mode::HowToPlay);
        if (popup && popup->getPopupName() != FREE_BOOSTERS_CARD) return {level, popup};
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
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    _replay.on(bus, NotificationType::FTUE_POPUP_BUTTON_TRIGGERED, [this] { onNext(); });
    _replay.on(bus, NotificationType::FTUE_POPUP_EXIT_TRIGGERED, [this] { closeAll(); });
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
