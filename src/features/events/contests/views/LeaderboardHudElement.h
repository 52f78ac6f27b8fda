#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The Fizz Cup's three tabs.
class LeaderboardHudElement : public UIBuilderUIElement {
public:
    explicit LeaderboardHudElement(std::array<std::function<void()>, 3> tabs)
        : UIBuilderUIElement("LeaderboardHudElement", "event_dizzyOff_hud_element", Scaling::ToParent),
          _tabs(std::move(tabs)) {}

    void turnOnOffHighLight(int tab);  // highlights only that tab
    void disableAllButtonHighlights() { turnOnOffHighLight(-1); }

private:
    void build() override;

    std::array<std::function<void()>, 3> _tabs;
    std::vector<ContainerButton*> _buttons;
};

}  // namespace game
