#include "features/level/keepplaying/ZivuzodeduController.h"

#include "features/promotions/CriteriaManager.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {

namespace {
constexpr std::string_view OFFER = "ZivuzodeduSale";
}

void ZivuzodeduController::build() {
    Object::build();
    if (!Singleton::criteriaManager().isValidCriteria("offers", "zivuzodedu").toBool()) return;
    User& user = Singleton::user();
    user.setFeatureData("SessionQuantitySale", "sales.zivuzodedu", 0);
    const rt::Value stored = user.getFeatureData(OFFER, "offerData");
    OfferConditionsManager& ladder = _offerConditionManager.emplace(OFFER);
    ladder.initData(stored);
    if (!stored.isNothing()) ladder.calculateNextState();
    if (const auto bundle = ladder.getStoreObjectBasedOnData())
        _purchase = rt::make<BundlePurchase>(*bundle, _bought);
}

void ZivuzodeduController::dispose() {
    if (_purchase) _purchase->cancel();
}

}  // namespace game
