// Types of rewards that have their own popup register it here; all others get a RewardPopup. The caller sets
// the popup's exit callback. A factory returns null if there is nothing to show.
#pragma once
#include "data/ClassRegistry.h"
#include "features/rewards/RewardDef.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

struct RewardOccasion {
    std::string eventId, goalId;  // set if a live event pays the prize
    Rewards rolledStickers;       // of a sticker pack
    std::string messageKey;
};

using RewardPopupClasses =
    rt::ClassRegistry<rt::Ref<BaseUIBuilderPopup>(const RewardDef&, const RewardOccasion&)>;

// Logs an error and returns false for a component that belongs to no collection; see
// collections/boxes/MysteryBoxRewardPopup.cpp.
bool canBeShown(const RewardDef&);
rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const RewardDef&, const RewardOccasion& = {});

// Creates the popup for one prize, which may consist of several parts.
rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const Rewards& parts, const RewardOccasion& = {});
std::vector<Rewards> byPrize(const Rewards& granted);

}  // namespace game
