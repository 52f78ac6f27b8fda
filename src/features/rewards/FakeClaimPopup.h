#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows the rewards that were kept on this device for the player to see, each again in a popup of its own
// behind it. Leaving it forgets them.
class FakeClaimPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "FakeClaimPopup";

    FakeClaimPopup(std::vector<rt::Value> rewards, std::string_view titleKey)
        : UIBuilderPopup(NAME, "fake_rewards_popup"), _rewards(std::move(rewards)), _titleKey(titleKey) {}

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;

    std::vector<rt::Value> _rewards;
    std::string _titleKey;
    rt::TextField* _title = nullptr;
    ContainerButton* _okButton = nullptr;
    rt::Container* _rewardContainer = nullptr;
};

}  // namespace game
