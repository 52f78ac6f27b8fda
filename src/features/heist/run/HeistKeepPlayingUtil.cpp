#include "features/heist/run/HeistKeepPlayingUtil.h"

#include "features/heist/HeistConfigVO.h"
#include "features/store/StoreManager.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {

std::optional<AbstractStoreObject> HeistKeepPlayingUtil::getStoreItem() {
    const User& user = Singleton::user();
    const auto counted = [&](UserData::Key member) {
        return std::max(user.getFeatureData(UserData::F_HEIST, member).toInt(), 0);
    };
    const int tier = counted(UserData::DM_KEEP_PLAYING_TIER);
    const int count = counted(UserData::DM_KEEP_PLAYING_COUNT);
    const auto config = HeistConfigVO::get();
    const bool payer = user.isPayer();
    const HeistConfigVO::Names& tiers = payer ? config->keepPlayingTiersPayer : config->keepPlayingTiers;
    const int recharge = payer ? config->keepPlayingRechargePayer : config->keepPlayingRecharge;
    if (tiers.empty()) return std::nullopt;

    // Who paid with money for the first time during this run has another list, which may be shorter.
    const int last = int(tiers.size()) - 1;
    auto item =
        Singleton::storeManager().getStoreItem(config->keepPlayingTierType, tiers[std::min(tier, last)]);
    if (item && recharge > 0 && count > tier) item->price_per_unit += recharge * (count - tier);
    return item;
}

}  // namespace game
