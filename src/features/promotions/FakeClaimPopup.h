#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows rewards that were granted earlier, without the player seeing it. Behind it come popups of their own:
// for each that an earlier version kept on this device, which leaving it forgets; else only for the packs.
class FakeClaimPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "FakeClaimPopup";

    FakeClaimPopup(const std::vector<rt::Value>& keptOnTheDevice, std::string_view titleKey);
    FakeClaimPopup(Rewards granted, std::string_view titleKey);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;

    Rewards _rewards, _shownBehind;
    std::string _titleKey;
    rt::TextField* _title = nullptr;
    ContainerButton* _okButton = nullptr;
    rt::Container* _rewardContainer = nullptr;
};

}  // namespace game
