#include "features/events/maps/EventMapPopup.h"

#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/maps/MinimapEventPopups.h"
#include "runtime/display/Quad.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/EventNotifications.h"
#include "services/player/LifeManager.h"
#include "services/sound/Sounds.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {

bool lacksAHeartFor(const EventDef& event, const std::function<void()>& tapAgain) {
    if (event.isPaidWithKeys() || Singleton::lifeManager().numLife() > 0) return false;
    NamedPopups::display("OutOfLivesPopUp", {.onConfirm = tapAgain, .subject = "minimap_event"});
    return true;
}

bool EventMapPopup::isUp() {
    return std::ranges::any_of(FLPopUpManager::getAllPopUps(), [](const rt::Ref<rt::DisplayObject>& popup) {
        const auto map = popup.as<EventMapPopup>();
        return map && map->state() == State::Open;
    });
}

void EventMapPopup::makeWayForALevel() {
    for (const auto& popup : FLPopUpManager::getAllPopUps()) {
        const auto map = popup.as<EventMapPopup>();
        if (!map) continue;
        map->shouldExitFlow = false;
        map->closePopUp(nullptr, NoTween);
    }
}

EventMapPopup::EventMapPopup(rt::Name popupName, std::string_view layoutName, const EventDef& event,
                             BackKey backKey)
    : EventPopup(popupName, layoutName, event, backKey) {}

void EventMapPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("button_close", _button_close);
}

void EventMapPopup::init() {
    Singleton::assetLoader().loadSceneAtOnce(SCENE);
    _art = rt::make<SceneLease>(Scenes{SCENE});
    EventPopup::init();
    on(bus(), NotificationType::EVENT_ANIMATION_IN_PROCESS, [this](bool runs) { _isAnimating = runs; });
}

rt::Ref<rt::DisplayObject> EventMapPopup::OverlayFactoryWithAlpha() {
    const auto backdrop = rt::make<rt::Quad>(100, 100, 0);
    backdrop->setName(OVERLAY_NAME);
    return backdrop;
}

MinimapEventLevelFlowManager& EventMapPopup::flow() const {
    return Singleton::eventManager().mapFlowOf(_event);
}

void EventMapPopup::leaveFlow() {
    if (std::exchange(shouldExitFlow, false)) flow().exitFlow();
}

void EventMapPopup::tapUnlessAnimating(ContainerButton* button, std::function<void()> action) {
    tap(button, [this, action = std::move(action)] {
        if (!_isAnimating) action();
    });
}

void EventMapPopup::showRewardInfo(int goalIndex) const {
    rt::make<EventRewardInfoPopup>(_event, goalIndex)->displayPopUp();
}

void EventMapPopup::playMusic() {
    Singleton::soundManager().playSound(Sounds::MUSIC_TITLE_MUSIC, {.multiple = false});
}

}  // namespace game
