#pragma once
#include "features/level/popups/shared/LevelPopup.h"
#include "features/store/CountersAbove.h"

namespace game {

// What the newer popups around a level share: a darker overlay, a red look for hard levels, a picture for the
// level's game mode, and the top bar.
class RevampBasePopup : public LevelPopup {
public:
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    static constexpr std::string_view NORMAL_BACKGROUND = "normalModePopupBg",
                                      HARD_BACKGROUND = "hardModePopupBg";
    static constexpr std::string_view NORMAL_REWARDS_BACKGROUND = "rewardsNew";
    static constexpr std::string_view HARD_REWARDS_BACKGROUND = "rewardsHardNew";
    static constexpr rt::Color COLOR_NORMAL = 0x2cb4ec, COLOR_HARD = 0xff5337;

    enum class TopBar { None, Shown };
    // A popup that belongs to no level passes an empty LevelDef.
    RevampBasePopup(rt::Name popupName, std::string_view layoutName, LevelDef, TopBar = TopBar::None,
                    BackKey = BackKey::Closes);

    void bind(rt::Binder&) override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    static std::string levelTitle(int number);
    std::string_view firstGoalArmature() const;
    std::string resultHeaderKey() const;  // which header picture to show after a win or a loss
    void showHeader(const rt::Value& headers, std::string_view key);
    void showColorScheme(rt::Image& background);

    rt::Image* _headerImage = nullptr;

private:
    TopBar _topBarWish;
    CountersAbove _topBar;
};

}  // namespace game
