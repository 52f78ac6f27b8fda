#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/LastComponentPopup.h"
#include "features/level/keepplaying/LastResortPopup.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/offers/AreYouSureZivuzodedu.h"
#include "features/store/offers/HeartBackOfferPopup.h"
#include "features/store/offers/PregameOfferElement.h"
#include "features/store/popups/PurchaseResultPopups.h"
#include "features/store/popups/RevampStorePopup.h"
#include "features/store/popups/StorePopUp.h"
#include "features/store/popups/SubscriptionPopup.h"
#include "features/store/popups/UraniumStorePopup.h"
#include "services/bus/StoreNotifications.h"
#include "support/Campaign.h"
#include "support/Gallery.h"
#include "ui/boardview/GameView.h"

namespace {

using namespace game;

const test::Exhibit BOOSTER{"buy_a_booster", [](test::Player& game) {
                                game.toHub();
                                Singleton::purchaseFlowManager().askAndBuy(
                                    *Singleton::storeManager().getStoreItem("booster", "row_breaker"));
                            }};

void walkIn(test::Player& game) {
    game.toHub(40);
    game.wait(4);
    game.press("storeTab");
    game.wait(1.5);
}

void startASale() {
    test::startASale(18'720,
                     R"({"package": "com.vantor.hollowmere.bundle_medium", "price": 9.99, "coins": 5000,
        "items": [{"id": "single_block_breaker", "amount": 3}, {"id": "rainbow", "amount": 3}]})");
    test::bus().send(NotificationType::REFRESH_CRM_SALE_BADGE);
}

CurrencyStoreObject bundle(std::string_view name) {
    return {Singleton::storeManager().getStoreItem("bundle", name).value()};
}

std::function<void(test::Player&)> by(std::string button) {
    return [button](test::Player& game) { game.press(button); };
}

const test::Exhibit PAGE{"page", walkIn, {.leave = by("dioramaTab")}};

const test::Exhibit GEMS{"page_gems",
                         [](test::Player& game) {
                             walkIn(game);
                             game.press("uraniumHud");
                             game.wait(2);
                         },
                         {.leave = by("dioramaTab")}};

const test::Exhibit SALE{
    "tabs_with_a_sale",
    [](test::Player& game) {
        walkIn(game);
        startASale();
    },
    {.documents = {{"FeaturesConfig", R"({"storeVariant": "control"})"}}, .leave = by("dioramaTab")}};

const test::Exhibit COINS{"coins", [](test::Player& game) {
                              game.toLevel(3);
                              game.waitForTheBoard();
                              game.open<RevampStorePopup>("expanded", 1000);
                          }};

const test::Exhibit OLDER{"older_coins", [](test::Player& game) {
                              game.toHub();
                              game.open<StorePopUp>();
                          }};

// StorePopUp knows its bundles by old names such as "smallbundle", which StoreConfig no longer has.
const test::Exhibit OLDER_BUNDLES{
    "older_bundles",
    [](test::Player& game) {
        game.toHub();
        game.open<StorePopUp>();
    },
    {.documents = {{"FeaturesConfig", R"({"show_coinstore_bundle": true})"}, {"StoreConfig", R"({
    "small": {"type": "bundle", "name": "smallbundle", "amount": 400, "costOverride": 4.99, "visible": true},
    "huge": {"type": "bundle", "name": "hugebundle", "amount": 4500, "costOverride": 39.99, "visible": true,
             "discountAmount": 30}})"}}}};
const test::Exhibit URANIUM{"gems", [](test::Player& game) {
                                game.toHub(40);
                                game.open<UraniumStorePopup>();
                            }};

const test::Exhibit SHEET{"payment_sheet",
                          [](test::Player& game) {
                              game.toHub();
                              bundle("bundle_small").requestPayment();
                              game.wait(1);
                          },
                          {.leave = by("cancel")}};

const test::Exhibit THANKS{"thanks", [](test::Player& game) {
                               game.toHub();
                               game.open<PurchaseCompletePopup>("bundle_small");
                           }};

const test::Exhibit NO_SALE{"no_sale", [](test::Player& game) {
                                game.toHub();
                                game.open<PurchaseFailPopup>();
                            }};

const test::Exhibit CLUB{"club", [](test::Player& game) {
                             game.toHub();
                             CurrencyStoreObject club =
                                 *Singleton::storeManager().getStoreObject("com.vantor.hollowmere.vipbundle");
                             club.objects.push_back({.type = "lives_renewal_timer", .amount = 0.25});
                             game.open<SubscriptionPopup>(club);
                         }};

const test::Exhibit ADVERT{"advert",
                           [](test::Player& game) {
                               game.toHub(40);
                               Singleton::adVideoManager().playVideo(nullptr, "OOL");
                               game.wait(1);
                           },
                           {.leave = by("close")}};

const test::Exhibit HEART{"heart_back", [](test::Player& game) {
                              game.toLevel(3);
                              game.waitForTheBoard();
                              game.open<HeartBackOfferPopup>(
                                  *Singleton::storeManager().getStoreItem("heartBackLife", "heartBackLife"));
                          }};

const test::Exhibit HELICOPTER{"helicopter_leaves",
                               [](test::Player& game) {
                                   game.toLevel(3);
                                   game.waitForTheBoard();
                                   game.open<AreYouSureZivuzodedu>(
                                       bundle("helicopter"), [] {}, [] {});
                               },
                               {.leave = by("giveUpButton")}};

const test::Exhibit WAVE{"last_resort", [](test::Player& game) {
                             game.toLevel(3);
                             game.waitForTheBoard();
                             LastResortPopup::offer(
                                 *GameMainScreen::instance()->boardView(),
                                 {rt::parseJson(R"({"storeObjectId": "lastResortSoft"})")});
                         }};

const test::Exhibit COMPONENT{
    "last_component", [](test::Player& game) {
        game.toHub(40);
        const CollectibleManager& collections = Singleton::collectibleManager();
        const Components set =
            collections.componentsOf(collections.getUnownedComps("Common").at(0).collectible_id);
        LastComponentPopup::offer({rt::parseJson(R"({"storeObjectId": "lastComponent"})"),
                                   set[0].component_id, set[1].component_id, set[2].component_id});
    }};

const test::Exhibit PREGAME{"older_pregame_offer", [](test::Player& game) {
                                game.toHub();
                                auto& offer =
                                    game.open<PurchaseFailPopup>()->sprite()->add<PregameOfferElement>([] {});
                                offer.init(bundle("pregame_offer"));
                                offer.setY(900);
                            }};

}  // namespace
