#pragma once
#include "features/events/popups/EventPopup.h"
#include "features/loading/SceneLease.h"

namespace game {

class MinimapEventLevelFlowManager;

// An event's map, over the whole screen. It stays open below the popup before a level, and closes when that
// level starts.
class EventMapPopup : public EventPopup {
public:
    static constexpr const char* SCENE = "eventMaps";
    static bool isUp();
    static void makeWayForALevel();  // closes the map; its flow continues

    bool shouldExitFlow = true;  // false if the flow continues without the map

protected:
    EventMapPopup(rt::Name popupName, std::string_view layoutName, const EventDef&, BackKey);

    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    MinimapEventLevelFlowManager& flow() const;
    void leaveFlow();  // only the first call has an effect
    void tapUnlessAnimating(ContainerButton*, std::function<void()>);
    void showRewardInfo(int goalIndex) const;
    static void playMusic();

    ContainerButton* _button_close = nullptr;

private:
    bool _isAnimating = false;
    rt::Ref<SceneLease> _art;  // keeps the map's art when home loads below the map
};

// If a level of the event costs a heart and the player has none, shows the popup for hearts and returns true.
// `tapAgain` is called when the player has hearts again.
bool lacksAHeartFor(const EventDef&, const std::function<void()>& tapAgain);

}  // namespace game
