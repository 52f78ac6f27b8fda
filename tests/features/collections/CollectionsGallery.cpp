#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/boxes/MysteryBoxRewardPopup.h"
#include "features/hub/bottom/BottomHUDPopup.h"
#include "runtime/controls/TextInput.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

void openTab(Player& game, const char* tab) {
    game.toHub(30);
    test::obtain({"C1-C-1001", "C2-C-1001", "C3-C-1001", "C1-C-1002", "C2-C-1002", "C3-C-1002", "C1-C-1003",
                  "C2-C-1003", "C1-C-1004", "C1-C-1004", "C1-C-1004", "C1-C-1004"});
    Singleton::collectibleManager().claimCollectible("C-1001");
    Singleton::user().addCurrency(48, "uranium", User::Source::Earned);
    rt::make<BottomHUDPopup>("quests")->displayPopUp();
    game.press(tab);
}

auto inTheTab(const char* tab, std::vector<const char*> buttons = {}) {
    return [=](Player& game) {
        openTab(game, tab);
        for (const char* button : buttons) game.press(button);
    };
}

const Exhibit SETS{"collections", inTheTab("collectionsBtn")};
const Exhibit TEA{"collection", inTheTab("collectionsBtn", {"collection_tea/categoryButton"})};
const Exhibit BACKS{"collection_backs",
                    inTheTab("collectionsBtn", {"collection_tea/categoryButton", "C-1001/infoBtn",
                                                "C-1003/infoBtn", "C-1004/comp2Container"})};
const Exhibit MADE{"collectible_made",
                   inTheTab("collectionsBtn", {"collection_tea/categoryButton", "craftBtn", "playButton"})};

const Exhibit BOXES{"boxes", inTheTab("mysteryBoxBtn")};
const Exhibit GEMS{"boxes_with_nothing_missing", [](Player& game) {
                       game.toHub(30);
                       for (const auto& [id, piece] : Singleton::collectibleManager().components())
                           test::obtain({id});
                       rt::make<BottomHUDPopup>("quests")->displayPopUp();
                       game.press("mysteryBoxBtn");
                   }};
const Exhibit FREE{"box_for_free", inTheTab("mysteryBoxBtn", {"mbox_basic/button"})};
const Exhibit DEAR{"box_too_dear", inTheTab("mysteryBoxBtn", {"mbox-unique-rare/button"})};

const char* const MIXED_BOXES = R"({"store": [
    {"box_id": "wheel", "store_position": 1, "enabled": true, "quantity_rolled": 1, "price": 60, "timer": 30,
     "purchase_limit": 3, "currency_type": "coins", "currency_asset": "coin", "box_asset": "box_rare",
     "game_store_name": "mbox_basic-name", "game_store_desc": "mbox_basic-desc",
     "promo_tag": "collection_store_flag_new-text", "promo_tag_asset": "box_banner"},
    {"box_id": "any_booster", "store_position": 2, "enabled": true, "quantity_rolled": 1, "price": 25,
     "currency_type": "coal", "currency_asset": "currency_coal", "box_asset": "box_uncommon",
     "game_store_name": "mbox_catch-name", "game_store_desc": "mbox_catch-desc"}]})";

const Exhibit MIXED{
    "boxes_of_mixed_prizes", inTheTab("mysteryBoxBtn"), {.documents = {{"LootConfig", MIXED_BOXES}}}};
const Exhibit TIMED{"box_for_a_time",
                    inTheTab("mysteryBoxBtn", {"wheel/purchase_button"}),
                    {.documents = {{"LootConfig", MIXED_BOXES}}}};

auto revealing(const char* id, BoxRevealOptions options, std::vector<const char*> buttons) {
    return [=](Player& game) {
        game.toHub(30);
        test::obtain({"C1-C-4004", id});
        Singleton::collectibleManager().duplicateMeter = 7;
        game.open<MysteryBoxRewardPopup>(Singleton::collectibleManager().components().get(id), options);
        for (const char* button : buttons) game.press(button);
    };
}

void seeItThrough(Player& game) {
    if (game.shows("tapArea")) game.press("tapArea");
    if (game.waitFor("continueButton", 2)) game.press("continueButton");
    game.wait(3);
}

const Exhibit CLOSED{"box_closed", revealing("C3-C-4004", {.vip = true}, {}), {.leave = seeItThrough}};
const Exhibit LARGE{"box_large",
                    revealing("C3-C-4004", {.source = BoxRevealOptions::Source::Large}, {}),
                    {.leave = seeItThrough}};
const Exhibit OPEN{"box_reveal", revealing("C3-C-4004", {}, {"tapArea"}), {.leave = seeItThrough}};
const Exhibit ROW{"box_reveal_row",
                  revealing("C3-C-4004", {}, {"tapArea", "continueButton"}),
                  {.settleSeconds = 1.1, .leave = seeItThrough}};
const Exhibit SPARE{"box_reveal_duplicate",
                    revealing("C3-C-2003", {.duplicate = true}, {"tapArea", "continueButton"}),
                    {.settleSeconds = 1.1, .leave = seeItThrough}};

const Exhibit CARDS{"boxes_in_the_store",
                    [](Player& game) {
                        game.toHub(30);
                        game.press("storeTab");
                        game.wait(3);
                        game.press("uraniumTabButton");
                        test::scrollTo(game, "mbox_basic/purchaseButton");
                    },
                    {.documents = {{"FeaturesConfig", R"({"storeVariant": "control"})"}}}};

const Exhibit NEWS{"new_collection", [](Player& game) {
                       game.toHub(30);
                       Singleton::mysteryBoxLoaderController().loadSetId(
                           "C-3004", [] { NamedPopups::queue("NewCollectionPopup", {.subject = "C-3004"}); });
                   }};

const Exhibit CATCH{"event_box", [](Player& game) {
                        game.toHub(80);
                        test::startBoxEvent();
                        Singleton::user().addCurrency(40, "coal", User::Source::Earned);
                        NamedPopups::queue("EventMysteryBoxPopup", {.eventId = "catch"});
                    }};

auto buyingInBulk(std::vector<const char*> buttons) {
    return [=](Player& game) {
        game.toHub(30);
        NamedPopups::display("DebugCollectionStorePopup");
        game.wait(1);
        game.press("amountInput");
        game.the<rt::TextInput>("amountInput").setText("6");
        game.the<rt::TextInput>("amountInput").clearFocus();
        for (const char* button : buttons) game.press(button);
    };
}

const Exhibit BULK{"boxes_in_bulk", buyingInBulk({}), {.developer = true}};
const Exhibit TALLY{"boxes_tally", buyingInBulk({"buttonBuy", "buttonComponent"}), {.developer = true}};
const Exhibit BY_SET{"boxes_tally_by_set",
                     buyingInBulk({"buttonBuy", "buttonComponent", "buttonCollection"}),
                     {.developer = true}};

const Exhibit HELP{"collections_help", [](Player& game) {
                       game.toHub(30);
                       NamedPopups::display("CollectionsHelpPopup");
                   }};

}  // namespace
