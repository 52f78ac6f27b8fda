#include "features/heist/run/HeistKeepPlayingUtil.h"

#include "features/heist/HeistConfigVO.h"
#include "features/heist/HeistRecord.h"
#include "features/store/StoreManager.h"
#include "services/player/User.h"

namespace game {

std::optional<AbstractStoreObject> HeistKeepPlayingUtil::getStoreItem() {
    const auto config = HeistConfigVO::get();
    const bool payer = Singleton::user().isPayer();
    const HeistConfigVO::Names& tiers = payer ? config->keepPlayingTiersPayer : config->keepPlayingTiers;
    const int recharge = payer ? config->keepPlayingRechargePayer : config->keepPlayingRecharge;
    if (tiers.empty()) return std::nullopt;

    // The player's first purchase with money changes `tiers` to the payers' list, which may be shorter.
    const int last = int(tiers.size()) - 1;
    const int tier = std::clamp(heistRecord().get(UserData::DM_KEEP_PLAYING_TIER).toInt(), 0, last);
    const int count = heistRecord().get(UserData::DM_KEEP_PLAYING_COUNT).toInt();
    auto item = Singleton::storeManager().getStoreItem(config->keepPlayingTierType, tiers[tier]);
    if (item && recharge > 0 && count > tier) item->price_per_unit += recharge * (count - tier);
    return item;
}

}  // namespace game
