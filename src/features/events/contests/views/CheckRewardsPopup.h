#pragma once
#include "runtime/controls/ScrollContainer.h"
#include "ui/popups/UIBuilderPopup.h"

#include <array>

namespace game {

struct EventDef;

// The base of the popups that list an event's prizes, by rank and by milestone. A layout may lack any part.
class CheckRewardsPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "CheckRewardsPopup";

protected:
    CheckRewardsPopup(const EventDef&, std::string_view layoutName, rt::Name popupName = NAME);

    void bind(rt::Binder&) override;
    void init() override;

    virtual void setVisual();
    virtual void setTextContainerVisual();
    virtual void setRewardsContainer() {}
    virtual void setMilestoneContainer() {}
    // The last rank of each tier, best first. Ranks start at 0.
    virtual std::vector<int> getRanks() const { return {}; }
    virtual std::string getTextForPosition(int rank) const;
    virtual void animateGlow(rt::DisplayObject* glow);

    std::string _eventId;
    ContainerButton *_exitButton = nullptr, *_okButton = nullptr;
    rt::ScrollContainer* _milestonesContainer = nullptr;
    std::array<rt::Container*, 3> _roundTextContainers{};  // for the tiers after the first
    std::array<rt::ScrollContainer*, 5> _rewardContainers{};
};

}  // namespace game
