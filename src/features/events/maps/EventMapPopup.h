#pragma once
#include "features/events/popups/EventPopup.h"
#include "features/loading/SceneLease.h"

namespace game {

class MinimapEventLevelFlowManager;

// A map of an event, over the whole screen. It stays under the popup before a level, and makes way when that
// level starts.
class EventMapPopup : public EventPopup {
public:
    static constexpr const char* SCENE = "eventMaps";
    static bool isUp();
    static void makeWayForALevel();  // it closes, and its flow goes on

    bool shouldExitFlow = true;  // false if the flow continues without the map

protected:
    EventMapPopup(rt::Name popupName, std::string_view layoutName, const EventDef&, BackKey);

    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    MinimapEventLevelFlowManager& flow() const;
    void leaveFlow();  // once
    void tapUnlessAnimating(ContainerButton*, std::function<void()>);
    void showRewardInfo(int goalIndex) const;
    static void playMusic();

    ContainerButton* _button_close = nullptr;

private:
    bool _isAnimating = false;
    rt::Ref<SceneLease> _art;  // home may load beneath the map, and would free it
};

// If a level of that map costs a heart and the player has none, shows the popup for hearts and returns true.
// `tapAgain` runs once hearts have come.
bool lacksAHeartFor(const EventDef&, const std::function<void()>& tapAgain);

}  // namespace game
