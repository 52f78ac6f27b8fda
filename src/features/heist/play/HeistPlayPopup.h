// The screen on which a run of the heist is played
//
// The vault in the middle is HeistStage. Around it are the strip of floors, the screen that shows what the
// next golden vaults hold, and the loot; these change when HeistStage has shown a step. Only the buttons and
// the hints follow the run's own notifications, which come as soon as a step is decided.
#pragma once
#include "features/heist/play/HeistRarityElement.h"
#include "features/store/CountersAbove.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class Group;
class ScrollContainer;
}  // namespace rt

namespace game {

class HeistStage;

class HeistPlayPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistPlayPopup";
    HeistPlayPopup();

    void focusOnFloorNumber(int floor);
    void calculateRarityRewards(HeistRarityElement::Change);

private:
    using Change = HeistRarityElement::Change;

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(1); }

    void listen();
    void showCounters(bool);
    void allowButtons();
    void blockButtons();
    void showStateOfRun();
    void leaveWithTheLoot();
    void toggleAutoplay();
    void showAutoplay();

    void fillStrip();
    void showFloor(int floor);
    void showBackground();
    void onNextFloor();

    void fillRows(int fromFloor, Change);
    void fillBounty();

    void checkHint();
    void showHint(std::string_view key);
    void hideHint();
    enum class Screen { Rarities, Character };
    void fadeScreenTo(Screen);

    HeistManager& _heist;
    HeistStage* _stage = nullptr;
    CountersAbove _counters;
    std::vector<HeistFloorElement*> _floors;     // from floor 1
    std::vector<HeistRarityElement*> _rarities;  // from the top
    int _floorShown = 0;
    bool _isFirstHint = true;
    rt::Scope _hint{*this};

    ContainerButton *_helpButton = nullptr, *_bounceButton = nullptr, *_autoPlayButton = nullptr;
    rt::ScrollContainer *_bountyScrollContainer = nullptr, *_numberContainer = nullptr;
    rt::Container* _bottomContainer = nullptr;
    rt::DisplayObject *_rewardPosition = nullptr, *_vaultBackgroundContainer = nullptr,
                      *_vaultBackgroundGoldenContainer = nullptr, *_goldenVaultAreaOff = nullptr,
                      *_vossbergChanceText = nullptr, *_cellarTitle = nullptr;
    rt::Group* _rarityRowsLayout = nullptr;
    rt::DisplayObject *_interferenceContainer = nullptr, *_griskContainer = nullptr,
                      *_dialogueTooltipsContainer = nullptr;
    rt::TextField* _tooltipText = nullptr;
};

}  // namespace game
