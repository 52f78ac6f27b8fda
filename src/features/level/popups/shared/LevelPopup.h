#pragma once
#include "board/definitions/LevelDef.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

struct PopupContext;

// What every popup about a level has: the level, whether it is hard, and the advert that may show between a
// button's tap and its action.
class LevelPopup : public UIBuilderPopup {
public:
    static constexpr std::string_view SCENE = "firstTryWinRevamp";
    static LevelDef levelOf(const PopupContext&);  // an empty LevelDef if there is no such level

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    LevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef, BackKey);

    void bind(rt::Binder&) override;
    void init() override;
    static void loadScene(std::string_view scene, std::string_view oneOfItsTextures);

    // Loads an advert for later. Developers can open a log that tells whether it may show, and why.
    void prepareInterstitial(std::string_view placement);
    // If an advert is due, covers the popup, shows the advert and returns true. `then` runs when the
    // advert has closed or failed.
    bool showInterstitial(std::string_view placement, std::function<void()> then);
    void afterInterstitial(std::string_view placement, const std::function<void()>& action);
    bool isBusy() const { return isLeaving() || _cover; }

    // After a loss: the button for another try, or for the map, says "Continue" once the event is over.
    void watchTheEvent();

    // The level uses up the boosters that were just bought for it. So after a purchase its button waits like
    // a price (see ContainerButton), and a second tap on "Buy" does not start the level.
    void waitAfterAPurchase(ContainerButton& playButton);

    // True only for the first call: "force_close_popups" may reach a popup that has already begun to close.
    bool beginLeaving() { return !isClosing() && !std::exchange(_leaving, true); }
    bool isLeaving() const { return _leaving || isClosing(); }

    const LevelDef _levelDef;
    bool _isHard = false;
    HardLevelDataVO::Treatment _levelTreatment = HardLevelDataVO::NONE;

private:
    bool _leaving = false;
    ContainerButton* _interstitialDevTool = nullptr;
    rt::TextField* _onwardText = nullptr;
    rt::DisplayObject* _cover = nullptr;
    rt::Scope _interstitial{*this};
};

}  // namespace game
