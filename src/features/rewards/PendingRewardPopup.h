#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/controls/Group.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows the prizes of quests that were completed but not claimed in time. They have already been granted.
class PendingRewardPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PendingRewardPopup";
    static constexpr std::string_view PRIZE = "quests/past";  // key in UnseenPrizes until the popup closes
    explicit PendingRewardPopup(Rewards rewards)
        : UIBuilderPopup(NAME, "quest_pending_rewards", BackKey::Closes), _rewards(std::move(rewards)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    Rewards _rewards;
    rt::Group* _layout = nullptr;
    ContainerButton* _claimButton = nullptr;
};

}  // namespace game
