#pragma once
#include "features/rewards/Rewards.h"
#include "runtime/controls/Group.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A bubble that lists rewards and points at the object that gives them. It is below that object, or above it
// if there is no room. The first touch outside the bubble closes it, and presses nothing else; otherwise it
// closes after four seconds. To use it, only add it to a popup:
//
//     add<RewardsTooltip>(rewards, *infoButton);
class RewardsTooltip : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "rewardsTooltip";
    static constexpr double SECONDS = 0.5, SECONDS_SHOWN = 4;  // time to grow; time until it closes
    enum class Closing { ByItself, ByOwner };  // ByOwner: for a tutorial that explains the bubble

    RewardsTooltip(Rewards rewards, rt::DisplayObject& referenceForTip, float yOffset = 0,
                   Closing closing = Closing::ByItself)
        : UIBuilderUIElement(NAME, "rewards_tooltip"), _rewards(std::move(rewards)),
          _reference(referenceForTip), _yOffset(yOffset), _closing(closing) {}

    void animateOut();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void place();
    void animateIn();

    Rewards _rewards;
    rt::Weak<rt::DisplayObject> _reference;
    float _yOffset;  // distance between the bubble and the object
    Closing _closing;
    bool _isLeaving = false;
    rt::Container *_rewardsBubble = nullptr, *_rewardsLayout = nullptr;
    rt::DisplayObject *_tip = nullptr, *_touch = nullptr;
    rt::Scope _untilItCloses{*this};
};

}  // namespace game
