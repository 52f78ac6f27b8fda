// A type of reward that has a popup of its own registers it; all others get a RewardPopup. The caller sets
// the popup's exit callback. A factory that has nothing to show returns null.
#pragma once
#include "data/ClassRegistry.h"
#include "features/rewards/RewardDef.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

struct RewardOccasion {
    std::string eventId, goalId;  // if an event pays it
    Rewards rolledStickers;       // of a sticker pack
    std::string messageKey;
};

using RewardPopupClasses =
    rt::ClassRegistry<rt::Ref<BaseUIBuilderPopup>(const RewardDef&, const RewardOccasion&)>;

// False, with a report, for a component that no collection has; see
// collections/boxes/MysteryBoxRewardPopup.cpp.
bool canBeShown(const RewardDef&);
rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const RewardDef&, const RewardOccasion& = {});

// Makes the popup of one prize, which may have come in parts.
rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const Rewards& parts, const RewardOccasion& = {});
std::vector<Rewards> byPrize(const Rewards& granted);

}  // namespace game
