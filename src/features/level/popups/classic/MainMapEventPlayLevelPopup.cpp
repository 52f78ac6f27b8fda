#include "features/level/popups/classic/MainMapEventPlayLevelPopup.h"

#include "features/events/EventManager.h"
#include "features/level/popups/before/Pregame.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{MainMapEventPlayLevelPopup::NAME, [](const PopupContext& context) {
                                           return rt::make<MainMapEventPlayLevelPopup>(
                                               LevelPopup::levelOf(context), Pregame::requestOf(context));
                                       }};

void MainMapEventPlayLevelPopup::bind(rt::Binder& b) {
    RegularPlayLevelPopup::bind(b);
    b.need("eventbanner", _eventbanner);
    b.need("keybanner", _keybanner);
    b.need("eventTimer", _eventTimer);
    b.need("eventTimerIcon", _eventTimerIcon);
    b.need("timerText", _timerText);
    b.need("eventIcon", _eventIcon);
    b.need("highRollerInfoBubble", _highRollerInfoBubble);
    b.need("coinAmount", _coinAmount);
    for (int number = 0; rt::DisplayObject * &key : _keys) b.need("key" + std::to_string(number++), key);
}

void MainMapEventPlayLevelPopup::init() {
    RegularPlayLevelPopup::init();
    tap(_highRollerInfoBubble, [this] { _highRollerInfoBubble->setVisible(false); });
    if (const EventDef* shown = checkEvents()) {
        startEventTimer(shown, _timerText);
        setEventVisuals(*shown);
    }
    const EventDef* pot = Singleton::eventManager().runningPot();
    if (pot && pot->pointCollector && !_highRollerInfoBubble->visible() && isNewestLevel())
        showHighRollerBubble(*pot);
}

const EventDef* MainMapEventPlayLevelPopup::checkEvents() const {
    return event() ? event() : Singleton::eventManager().highlightedEvent();
}

void MainMapEventPlayLevelPopup::setEventVisuals(const EventDef& shown) {
    if (shown.minimap && shown.minimap->currency == "key") {
        const int keys = Singleton::user().getKeyLevelValue(_levelDef.numericId, shown.id);
        _eventbanner->setVisible(keys == 0);
        _keybanner->setVisible(keys > 0);
        for (int i = 0; rt::DisplayObject * key : _keys) key->setVisible(keys > i++);
        return;
    }
    if (shown.pointCollector && isNewestLevel()) return showHighRollerBubble(shown);
    _eventIcon->setVisible(!shown.playIcon.empty() && !(_vessaPreGameIcon && _vessaPreGameIcon->visible()));
    if (_eventIcon->visible()) _eventIcon->setTexture(texture(shown.playIcon), rt::Image::Fit::KeepSize);
    _eventTimer->setVisible(!shown.timerImage.empty());
    if (_eventTimer->visible())
        _eventTimerIcon->setTexture(texture(shown.timerImage), rt::Image::Fit::KeepSize);
}

void MainMapEventPlayLevelPopup::showHighRollerBubble(const EventDef& shown) {
    _eventbanner->setVisible(!_eventTimer->visible());
    _coinAmount->setText(std::to_string(shown.pointCollector->nextWinPays()));
    _highRollerInfoBubble->setVisible(true);
    _highRollerInfoBubble->parent()->addChild(*_highRollerInfoBubble);
    if (!hasSideButton()) centre(*_highRollerInfoBubble);
}

void MainMapEventPlayLevelPopup::onFBConnected() {
    RegularPlayLevelPopup::onFBConnected();
    if (!hasSideButton()) centre(*_highRollerInfoBubble);
}

bool MainMapEventPlayLevelPopup::isNewestLevel() const {
    return _levelDef.numericId >= Singleton::user().unlockedLevelId();
}

}  // namespace game
