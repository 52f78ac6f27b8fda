#include "features/events/contests/views/CheckRewardsPopup.h"

#include "features/events/EventDef.h"
#include "services/texts/PlaceText.h"

#include <numbers>

namespace game {

CheckRewardsPopup::CheckRewardsPopup(const EventDef& event, std::string_view layoutName, rt::Name popupName)
    : UIBuilderPopup(popupName, layoutName, BackKey::Closes), _eventId(event.id) {}

void CheckRewardsPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.maybe("exitButton", _exitButton);
    b.maybe("okButton", _okButton);
    b.maybe("milestonesContainer", _milestonesContainer);
    for (std::size_t i = 0; i < _roundTextContainers.size(); ++i)
        b.maybe("roundTextContainer" + std::to_string(i), _roundTextContainers[i]);
    for (std::size_t i = 0; i < _rewardContainers.size(); ++i)
        b.maybe("rewardContainer" + std::to_string(i), _rewardContainers[i]);
}

void CheckRewardsPopup::init() {
    UIBuilderPopup::init();
    tap(_exitButton, [this] { closePopUp(); });
    tap(_okButton, [this] { closePopUp(); });
    if (_milestonesContainer) _milestonesContainer->setOptions({.scrollBar = false});
    for (rt::ScrollContainer* rewards : _rewardContainers)
        if (rewards) rewards->setOptions({.scrollBar = false});
    setVisual();
}

void CheckRewardsPopup::setVisual() {
    setTextContainerVisual();
    setRewardsContainer();
    setMilestoneContainer();
}

void CheckRewardsPopup::setTextContainerVisual() {
    const std::vector<int> ranks = getRanks();
    for (std::size_t i = 0; i + 1 < ranks.size() && i < _roundTextContainers.size(); ++i) {
        const rt::Container* texts = _roundTextContainers[i];
        if (!texts) continue;
        part<rt::TextField>(*texts, "text0").setText(getTextForPosition(ranks[i] + 1));
        part<rt::TextField>(*texts, "text1").setText(getTextForPosition(ranks[i + 1]));
    }
}

std::string CheckRewardsPopup::getTextForPosition(int rank) const {
    return placeText(rank + 1);
}

void CheckRewardsPopup::animateGlow(rt::DisplayObject* glow) {
    if (!glow) return;
    glow->movePivot(glow->localBounds().center());
    tween(*glow, 4)
        .by(rt::Property::Rotation, 2 * std::numbers::pi_v<float>)
        .ease(rt::ease::Linear)
        .endless();
}

}  // namespace game
