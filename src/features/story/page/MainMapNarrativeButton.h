#pragma once
#include "features/pages/bars/MainMapBottomButton.h"

namespace game {

// The story's tab. While another page is open, its badge shows how many pearls the player has.
class MainMapNarrativeButton : public MainMapBottomButton {
public:
    explicit MainMapNarrativeButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_narrative_button") {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void setNotificationIcon() override;
    void onTriggered() override;
    void refreshBalance();

    int _pearls = 0;
    bool _pageTurns = false;  // for onTriggered: the story's page is open already, or opens now
    rt::Image *_narrativeIcon = nullptr, *_lockImage = nullptr;
};

}  // namespace game
