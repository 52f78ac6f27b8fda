#pragma once
#include "features/events/EventGoalDef.h"
#include "runtime/controls/ScrollContainer.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// The rewards for a goal of an event. Unlimited hearts have a line of their own.
class RewardsInfoLayout : public UIBuilderUIElement {
public:
    explicit RewardsInfoLayout(const EventGoalDef& goal)
        : UIBuilderUIElement("RewardsInfoLayout", "rewards_info_layout", Scaling::ToParent),
          _rewards(goal.rewards) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    Rewards _rewards;
    rt::Container* _unlimitedHearts = nullptr;
    rt::TextField* _unlimitedLabel = nullptr;
    rt::ScrollContainer* _scrollContainer = nullptr;
};

}  // namespace game
