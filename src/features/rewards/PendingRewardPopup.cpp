#include "features/rewards/PendingRewardPopup.h"

#include "features/rewards/Celebration.h"
#include "features/rewards/RewardElement.h"

namespace game {

void PendingRewardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("layout", _layout);
    b.need("claimButton", _claimButton);
}

void PendingRewardPopup::init() {
    constexpr float WIDTH_OF_A_SINGLE_ONE = 500;
    UIBuilderPopup::init();
    const float width =
        _rewards.size() < 2 ? WIDTH_OF_A_SINGLE_ONE : _layout->box().width / float(_rewards.size());
    for (const RewardDef& reward : _rewards)
        _layout->add<RewardElement>(reward, RewardElement::Options{.startAnimated = true})
            .scaleToWidth(width);
    tap(_claimButton, [this] { closePopUp(); });
}

void PendingRewardPopup::postInit() {
    UIBuilderPopup::postInit();
    Celebration::begin(addParticleField());
}

rt::Ref<rt::DisplayObject> PendingRewardPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(Celebration::DIMMING);
}

}  // namespace game
