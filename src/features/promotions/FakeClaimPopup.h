#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Lists rewards that were granted while the player was not looking. Then each pack among them opens in a
// popup of its own. If the rewards were saved on the device by an earlier version of the game, every reward
// gets a popup of its own, and closing the list deletes them from the device.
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
