#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Lists rewards that were granted while the player was not looking. Then the packs among them open in popups
// of their own. If an earlier version of the game saved the rewards on this device, each of them gets such a
// popup, and closing the list deletes them from the device.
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
