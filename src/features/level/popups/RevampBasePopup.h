#pragma once
#include "board/definitions/LevelDef.h"
#include "features/level/HardLevelConfigVO.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// What the popups round a level share: a darker overlay, a normal or a hard look, the mode's picture, the top
// bar and the advert that may come between a button and its action.
class RevampBasePopup : public UIBuilderPopup {
public:
    static constexpr std::string_view SCENE = "firstTryWinRevamp";

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    static constexpr std::string_view NORMAL_BACKGROUND = "normalModePopupBg",
                                      HARD_BACKGROUND = "hardModePopupBg";
    static constexpr std::string_view NORMAL_REWARDS_BACKGROUND = "rewardsNew";
    static constexpr std::string_view HARD_REWARDS_BACKGROUND = "rewardsHardNew";
    static constexpr rt::Color COLOR_NORMAL = 0x2cb4ec, COLOR_HARD = 0xff5337;

    enum class TopBar { None, Shown };
    // A popup that is about no level passes an empty one.
    RevampBasePopup(rt::Name popupName, std::string_view layoutName, LevelDef, TopBar = TopBar::None,
                    BackKey = BackKey::Closes);

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    std::string levelTitle() const;
    std::string_view firstGoalArmature() const;
    std::string resultHeaderKey() const;  // into the header tables of the won and the lost popup
    void showHeader(const rt::Value& headers, std::string_view key);
    void showColorScheme(rt::Image& background);

    // Loads an advert for later, and offers developers the log of its rules.
    void prepareInterstitial(std::string_view placement);
    // If an advert is due and shows, covers the popup and runs `then` when it is over or has failed.
    bool showInterstitial(std::string_view placement, std::function<void()> then);
    void afterInterstitial(std::string_view placement, const std::function<void()>& action);
    bool isBusy() const { return isLeaving() || _cover; }

    // True only once: what a popup announces on its way out may come back as "force_close_popups".
    bool beginLeaving() { return !isClosing() && !std::exchange(_leaving, true); }
    bool isLeaving() const { return _leaving || isClosing(); }

    const LevelDef _levelDef;
    bool _isHard = false;
    HardLevelDataVO::Treatment _levelTreatment = HardLevelDataVO::NONE;
    rt::Image* _headerImage = nullptr;

private:
    TopBar _topBarWish;
    bool _leaving = false;
    rt::Weak<rt::DisplayObject> _topBar;
    ContainerButton* _interstitialDevTool = nullptr;
    rt::DisplayObject* _cover = nullptr;
    rt::Scope _interstitial{*this};
};

}  // namespace game
