#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Lists rewards that were granted while the player was not looking. The packs among them open in popups of
// their own afterwards, and so does each reward that an earlier version saved on this device; closing this
// popup deletes those saved rewards.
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
