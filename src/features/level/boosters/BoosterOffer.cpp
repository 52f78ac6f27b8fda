#include "features/level/boosters/BoosterOffer.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "services/BuildConfig.h"
#include "services/player/User.h"

namespace game {

void offerBooster(std::string_view kind, std::string_view name,
                  std::function<void(std::optional<int>)> answer) {
    constexpr int DEVELOPERS_GIFT = 3;
    if (Singleton::buildConfig().BOOSTS_DEV_MODE)
        return Singleton::user().adjustBooster(kind, name, DEVELOPERS_GIFT, User::Source::Purchased);

    const auto item = Singleton::storeManager().getStoreItem(kind, name);
    const auto answerWhether = [answer = std::move(answer), price = item ? item->price() : 0](bool bought) {
        if (answer) answer(bought ? std::optional(price) : std::nullopt);
    };
    if (!item) return answerWhether(false);
    Singleton::purchaseFlowManager().askAndBuy(*item, answerWhether);
}

}  // namespace game
