#pragma once
#include "features/story/model/NarrativeSeason.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class TextFieldTimerUtil;

// A popup of the story. It loads the theatre's pictures itself, so it can open anywhere.
class StoryPopup : public UIBuilderPopup {
protected:
    using UIBuilderPopup::UIBuilderPopup;

    void init() override;
    // Takes the player to the next level, which pays pearls or tokens. After the last level, opens the event
    // for players who have won them all. Defined in promotions/PopupFlowEvents.cpp.
    static void goAndPlay();
    static void askForTheNextLevel();  // like home's level button; see level/MatchStarter.cpp
};

// A popup about the current seasonal season. Between seasons it closes without being shown.
class SeasonalPopup : public StoryPopup {
public:
    void displayPopUp(rt::Action shown = nullptr) override;

protected:
    SeasonalPopup(rt::Name name, std::string_view layoutName)
        : StoryPopup(name, layoutName, BackKey::Closes) {}

    const SeasonalNarrative& season() const { return *_season; }
    void showSkinned(rt::Image&, std::string_view texturePrefix) const;
    void showOnlySkin(rt::Container& hosts, std::string_view namePrefix) const;
    void countDownIn(rt::TextField&);  // also closes the popup when the season ends

    SeasonalRef _season;

private:
    rt::Ref<TextFieldTimerUtil> _countdown;
};

}  // namespace game
