#include "features/rewards/RewardPopup.h"

#include "features/rewards/Rewards.h"

namespace game {

RewardPopup::RewardPopup(const RewardDef& reward)
    : GenericImagePopup("RewardPopup",
                        {reward.asset, localized("success_title"), "x" + rt::numberToText(reward.amount)},
                        nullptr) {
    _kind = Kind::Reward;
    _isPriority = true;
}

}  // namespace game
