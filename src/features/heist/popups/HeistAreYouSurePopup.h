#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class HeistManager;

// Asks for confirmation before the player ends a run.
class HeistAreYouSurePopup : public UIBuilderPopup {
protected:
    HeistAreYouSurePopup(rt::Name, std::string_view exitLabel);

    void bind(rt::Binder&) override;
    void init() override;
    virtual void endTheRun() = 0;

    HeistManager& _heist;
    rt::Container *_bountyContainer = nullptr, *_wonContainer = nullptr;
    rt::Container *_vaultIndicator = nullptr, *_vaultNumberContainer = nullptr;
    rt::Container *_vaultIndicatorBounce = nullptr, *_vaultNumberContainerBounce = nullptr;

private:
    std::string_view _exitLabel;
    rt::TextField* _redButtonText = nullptr;
    ContainerButton *_keepPlayingButton = nullptr, *_exitButton = nullptr;
};

// Leaves with the loot.
class HeistAreYouSureWinPopup : public HeistAreYouSurePopup {
public:
    static constexpr rt::Name NAME = "HeistAreYouSureWinPopup";
    HeistAreYouSureWinPopup() : HeistAreYouSurePopup(NAME, "theheist_leave") {}

private:
    void init() override;
    void endTheRun() override;
};

// Gives up after the trap, and shows what that costs.
class HeistAreYouSureLosePopup : public HeistAreYouSurePopup {
public:
    static constexpr rt::Name NAME = "HeistAreYouSureLosePopup";
    HeistAreYouSureLosePopup() : HeistAreYouSurePopup(NAME, "theheist_next_leave") {}

private:
    void init() override;
    void endTheRun() override;
};

}  // namespace game
