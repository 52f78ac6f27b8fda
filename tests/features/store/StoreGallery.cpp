#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "support/Gallery.h"

namespace {

using namespace game;

const test::Exhibit BOOSTER{"buy_a_booster", [](test::Player& game) {
                                game.toHub();
                                Singleton::purchaseFlowManager().askAndBuy(
                                    *Singleton::storeManager().getStoreItem("booster", "row_breaker"));
                            }};

}  // namespace
