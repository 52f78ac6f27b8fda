#pragma once
#include "features/rewards/Rewards.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// One reward: its icon and its amount. The layout may add more. The icon is scaled to fit the layout's image.
// In the layout of the level popups the amount counts up when "rewardMultiplierUpdate" is sent.
class RewardElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "RewardElement";

    static constexpr std::string_view DEFAULT_LAYOUT = "reward_element";  // with rays, for a dark background
    static constexpr std::string_view TILE_LAYOUT =
        "zivuzodedu_areYouSure_reward_element";                               // on a cream tile
    static constexpr std::string_view PLAIN_LAYOUT = "fast_rewards_element";  // the amount below the icon
    static constexpr std::string_view LEVEL_LAYOUT = "firsttrywin_reward_element";  // amount beside the icon
    static constexpr double MULTIPLIER_STEP_SECONDS = 0.3;
    static constexpr double MULTIPLIER_TEXT_DELAY = 0.15;

    struct Options {
        std::string_view layout = DEFAULT_LAYOUT;
        std::string fixedAmount;    // replaces the usual text
        bool inGameReward = false;  // gives extra moves the icon that they have in a level
        float fixedScale = 1;       // scale of the icon; 0 means 1
        bool startAnimated = false;
        Rewards rolledStickers;  // the contents of a sticker pack; a tap shows them
    };
    RewardElement(RewardDef reward, Options options)
        : UIBuilderUIElement(NAME, options.layout, Scaling::ToParent), _reward(std::move(reward)),
          _options(std::move(options)) {}
    explicit RewardElement(RewardDef reward, std::string_view layoutName = DEFAULT_LAYOUT)
        : RewardElement(std::move(reward), Options{.layout = layoutName}) {}

    const RewardDef& reward() const { return _reward; }
    rt::Image& image() { return *_image; }
    rt::TextField& amount() { return *_amount; }
    rt::Image* glow = nullptr;  // these four are null if the layout lacks them
    rt::TextField* goal = nullptr;
    rt::Image* target = nullptr;
    rt::Image* badge = nullptr;

    void activateLightRotation();
    void onActivate();
    void onDeactivate();
    void bounceAnimation();

    static std::string ownAmountText(const RewardDef&);        // "x5", and "x30m " for timed rewards
    static void showIcon(rt::Image&, std::string_view asset);  // fitted into its box, and centred

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showAmount();
    void scaleIcon();
    void showMultiplied(int multiplier);
    void claim();

    RewardDef _reward;
    Options _options;
    rt::Image* _image = nullptr;
    rt::TextField* _amount = nullptr;
    ContainerButton* _rewardButton = nullptr;
    rt::DisplayObject* _ray = nullptr;
    rt::Container* _mainContainer = nullptr;
    rt::Container* _textTween = nullptr;
    rt::Scope _lightListeners{*this}, _light{*this};
};

}  // namespace game
