#pragma once
#include "features/rewards/Rewards.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// One reward as its icon and its amount. In the layout of the level popups it counts itself up when it hears
// "rewardMultiplierUpdate".
class RewardElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "RewardElement";
    static constexpr std::string_view LEVEL_LAYOUT = "firsttrywin_reward_element";
    static constexpr double MULTIPLIER_STEP_SECONDS = 0.3;
    static constexpr double MULTIPLIER_TEXT_DELAY = 0.15;

    explicit RewardElement(RewardDef reward, std::string_view layoutName = LEVEL_LAYOUT)
        : UIBuilderUIElement(NAME, layoutName, Scaling::ToParent), _reward(std::move(reward)) {}

    const RewardDef& reward() const { return _reward; }
    rt::TextField& amount() { return *_amount; }  // "x5" to begin with
    void bounceAnimation();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showMultiplied(int multiplier);

    RewardDef _reward;
    rt::Image* _image = nullptr;
    rt::TextField* _amount = nullptr;
    rt::Container* _mainContainer = nullptr;
    rt::Container* _textTween = nullptr;
};

}  // namespace game
