#include "features/level/boosters/BoosterOffer.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "services/BuildConfig.h"
#include "services/player/User.h"

namespace game {

void offerBooster(std::string_view kind, std::string_view name, std::function<void()> declined) {
    constexpr int DEVELOPERS_GIFT = 3;
    if (Singleton::buildConfig().BOOSTS_DEV_MODE)
        return Singleton::user().adjustBooster(kind, name, DEVELOPERS_GIFT, User::Source::Purchased);

    const auto answer = [declined = std::move(declined)](bool bought) {
        if (!bought && declined) declined();
    };
    const auto item = Singleton::storeManager().getStoreItem(kind, name);
    if (!item) return answer(false);
    Singleton::purchaseFlowManager().askAndBuy(*item, answer);
}

}  // namespace game
