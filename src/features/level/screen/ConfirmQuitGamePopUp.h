#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Asks before the player leaves a level. Without a `yes`, it asks before they close the game.
class ConfirmQuitGamePopUp : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "ConfirmQuitGamePopUp";
    explicit ConfirmQuitGamePopUp(std::function<void()> yes = nullptr, std::string eventId = {})
        : UIBuilderPopup(NAME, "quit_popup", BackKey::Closes), _yes(std::move(yes)),
          _eventId(std::move(eventId)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    std::function<void()> _yes;
    std::string _eventId;  // the live event for which the level is played; empty if there is none
    ContainerButton *_closeButton = nullptr, *_resumeButton = nullptr, *_quitButton = nullptr;
    rt::DisplayObject *_heartSprite = nullptr, *_keySprite = nullptr, *_trySprite = nullptr;
    rt::TextField* _costText = nullptr;
};

}  // namespace game
