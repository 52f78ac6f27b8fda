#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/controls/Group.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows several rewards at once, below an open chest. A touch anywhere closes it.
class TapAnywhereRewardPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "TapAnywhereRewardPopup";
    explicit TapAnywhereRewardPopup(Rewards, rt::Action callback = nullptr);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    void placeRewards();

    Rewards _rewards;
    rt::Group* _layoutContainer = nullptr;
    rt::Image* _glowImage = nullptr;
};

}  // namespace game
