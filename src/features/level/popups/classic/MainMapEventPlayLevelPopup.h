#pragma once
#include "features/level/popups/classic/RegularPlayLevelPopup.h"

namespace game {

// The older popup before a level of the main map while an event with a streak, a pot or keys is running. It
// adds the event's time and icon, and the keys already won in this level or the points for the next win.
class MainMapEventPlayLevelPopup : public RegularPlayLevelPopup {
public:
    static constexpr rt::Name NAME = "MainMapEventPlayLevelPopup";
    explicit MainMapEventPlayLevelPopup(LevelDef level, RequestStartGameDef request = {},
                                        std::string_view layoutName = {})
        : RegularPlayLevelPopup(std::move(level), std::move(request), layoutName, NAME) {}

protected:
    void bind(rt::Binder&) override;
    void init() override;
    void onFBConnected() override;
    const EventDef* checkEvents() const;
    void setEventVisuals(const EventDef&);

private:
    void showHighRollerBubble(const EventDef&);
    bool isNewestLevel() const;

    rt::DisplayObject *_eventbanner = nullptr, *_keybanner = nullptr, *_eventTimer = nullptr;
    std::array<rt::DisplayObject*, 3> _keys{};
    rt::Image *_eventTimerIcon = nullptr, *_eventIcon = nullptr;
    rt::TextField *_timerText = nullptr, *_coinAmount = nullptr;
    ContainerButton* _highRollerInfoBubble = nullptr;
};

}  // namespace game
