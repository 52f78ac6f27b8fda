#include "features/events/popups/RewardsInfoLayout.h"

#include "features/rewards/RewardElement.h"

namespace game {

void RewardsInfoLayout::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("unlimitedHearts", _unlimitedHearts);
    b.maybe("unlimitedLabel", _unlimitedLabel);
    b.need("scrollContainer", _scrollContainer);
}

void RewardsInfoLayout::build() {
    UIBuilderUIElement::build();
    _scrollContainer->setOptions({.vertical = false, .elasticEdges = false, .scrollBar = false});
    bool hasHearts = false;
    for (const RewardDef& reward : _rewards) {
        const std::string time = reward.isTimed() ? amountText(reward) : "";
        if (reward.type != Rewarder::REWARD_UNLIMITED_LIVES) {
            _scrollContainer->content().add<RewardElement>(reward,
                                                           RewardElement::Options{.fixedAmount = time});
        } else if (!std::exchange(hasHearts, true)) {
            _scrollContainer->setHeight(_scrollContainer->box().height - _unlimitedHearts->height());
            if (_unlimitedLabel) _unlimitedLabel->setText(time);
        }
    }
    _unlimitedHearts->setVisible(hasHearts);
}

}  // namespace game
