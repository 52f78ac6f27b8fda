// The end of a run: shows the loot that the player has won or lost.
#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class HeistManager;

class HeistEndPopup : public UIBuilderPopup {
public:
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    explicit HeistEndPopup(rt::Name);

    void bind(rt::Binder&) override;
    void init() override;
    virtual void settle() {}  // pays the loot of a won run

    HeistManager& _heist;
    rt::TextField *_titleText = nullptr, *_titleTextEffect = nullptr, *_vaultReachedText = nullptr;
    rt::TextField* _leftBehindText = nullptr;
    rt::ScrollContainer* _bountyScroller = nullptr;
    rt::Container *_vaultNumberContainer = nullptr, *_winContainer = nullptr, *_loseContainer = nullptr;

private:
    void build() override;
    void playAgain();

    ContainerButton *_heistAgainButton = nullptr, *_leaveButton = nullptr;
};

// Pays the loot when the player leaves the popup. If it is closed in any other way, it opens again at home.
class HeistEndWinPopup : public HeistEndPopup {
public:
    static constexpr rt::Name NAME = "HeistEndWinPopup";
    HeistEndWinPopup() : HeistEndPopup(NAME) {}
    void onExit() override;

private:
    void init() override;
    void settle() override;
};

class HeistEndLosePopup : public HeistEndPopup {
public:
    static constexpr rt::Name NAME = "HeistEndLosePopup";
    HeistEndLosePopup() : HeistEndPopup(NAME) {}

private:
    void init() override;
};

// Closes all other popups and opens the one for the end of the run.
void showHeistEnd();

}  // namespace game
