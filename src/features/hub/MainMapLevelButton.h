#pragma once
#include "features/level/MatchStarter.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// The button from which every level of the map starts. Its colour shows how hard the level is, and a medal
// marks the first and the second try. Its owner sizes and places it, then calls `init`.
class MainMapLevelButton : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MainMapLevelButton";
    static constexpr int CURRENT_LEVEL = -1;

    MainMapLevelButton();

    void init();
    void setButtonLayout(int fromLevel = CURRENT_LEVEL);
    void animateButton(int fromLevel);  // shows the level just won, shrinks, and grows back with the next one
    // Null restores the usual action.
    void setPlayAction(std::function<void()> action) { _playAction = std::move(action); }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void setButtonImage(int level);
    void setTryLayout(int level);
    void setLevelText(int level);
    void setTurboBadge();
    void makeWayForPopups(double seconds);

    int _levelId;
    DisplayPreGamePopupUI _displayPreGamePopupController{_levelId};
    std::function<void()> _playAction;

    ContainerButton *_nextButton = nullptr, *_turboButton = nullptr;
    rt::TextField* _buttonText = nullptr;
    rt::Container *_fullButton = nullptr, *_ftwContainer = nullptr, *_stwContainer = nullptr;
    rt::Container *_levelContainer = nullptr, *_hardLevelContainer = nullptr;
    rt::Container *_superHardLevelContainer = nullptr, *_afterPartyLevelContainer = nullptr;
};

}  // namespace game
