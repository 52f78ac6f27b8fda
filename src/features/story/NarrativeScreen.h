// STAND-IN
#pragma once
#include "features/hub/ComingPage.h"
#include "features/hub/bars/MainMapBottomButton.h"

namespace game {

// The theatre is still rehearsing, and its tab counts no pearls.
class NarrativeScreen : public ComingPage {
public:
    NarrativeScreen()
        : ComingPage(
              "NarrativeScreen", "narrative",
              {0x8f5bf0, 0x2f1c86, "vessa", {"pearl", "icon_music", "icon_story", "star_full", "pearl"}}) {}
};

class MainMapNarrativeButton : public MainMapBottomButton {
public:
    explicit MainMapNarrativeButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_narrative_button") {}
};

}  // namespace game
