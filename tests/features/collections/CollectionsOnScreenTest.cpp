#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/hub/bottom/BottomHUDPopup.h"
#include "features/tutorial/TutorialManager.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NamedPopups.h"

#include <gtest/gtest.h>

using namespace game;
using rt::Value;

namespace {

User& user() {
    return Singleton::user();
}

void openTab(test::Player& game, const char* tab) {
    rt::make<BottomHUDPopup>("quests")->displayPopUp();
    game.press(tab);
}

// Returns the name on the ribbon.
std::string openTheBox(test::Player& game) {
    game.press("tapArea");
    game.waitFor("continueButton");
    const std::string name = game.textOf("flavor");
    game.press("continueButton");
    return name;
}

TEST(CollectionsOnScreen, three_pieces_make_a_collectible_which_pays_once) {
    test::Player game;
    game.toHub(30);
    test::obtain({"C1-C-2003", "C2-C-2003", "C3-C-2003", "C1-C-2001"});
    openTab(game, "collectionsBtn");
    game.press("collection_tackle/categoryButton");
    game.press("C-2001/comp1Container");
    EXPECT_FALSE(game.showsText("Hiding"));
    game.press("C-2001/comp2Container");
    EXPECT_TRUE(game.showsText("Hiding"));
    game.press("C-2001/infoBtn");
    EXPECT_EQ(game.textOf("C-2001/opReward1TF"), "x20");
    EXPECT_FALSE(game.shows("filterButton") || game.shows("C-2002/craftBtn"));

    game.press("C-2003/craftBtn");
    EXPECT_EQ(game.coins(), 140);
    game.press("playButton");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("You made it!"); }));
    game.press("playButton");
    game.wait(1);
    EXPECT_FALSE(game.shows("craftBtn") || game.shows("C-2001/backBtn"));
    EXPECT_EQ(game.textOf("collectionPieces"), "1/4");
    game.press("filterButton");
    EXPECT_FALSE(game.shows("C-2003"));

    game.press("collectionsBackButton");
    EXPECT_EQ(game.textOf("collection_tackle/categoryPieces"), "1/4");
    EXPECT_EQ(game.textOf("BottomHUDPopup/title"), "Collections");
    EXPECT_EQ(game.coins(), 140);
}

TEST(CollectionsOnScreen, a_long_shelf_loads_its_pictures_as_it_scrolls) {
    test::Player game({.documents = {{"CollectionsConfig", Value::object({{"collectionsLoadAmount", 3}})}}});
    game.toHub(30);
    Value shelf = Value::array();
    for (const auto& [id, def] : Singleton::collectibleManager().collectibles())
        if (shelf.size() < 8) shelf.add(Value::object({{"collectible_id", id}, {"enabled", true}}));
    Singleton::bootstrapConfig().store("CollectionListConfig", Value::object({{"tea", shelf}}));
    openTab(game, "collectionsBtn");
    game.press("collection_tea/categoryButton");
    game.wait(1);
    EXPECT_FALSE(Singleton::assetManager().hasTexture("C-2004"));
    for (int swipes = 0; swipes < 3; ++swipes) {
        game.swipe({320, 900}, {320, 450}, 0.3);
        game.wait(1);
    }
    EXPECT_TRUE(Singleton::assetManager().hasTexture("C-2004"));
    game.press(rt::Key::Back);
    EXPECT_FALSE(Singleton::assetManager().hasTexture("C-2004")) << "the popup has kept the pictures";
}

TEST(CollectionsOnScreen, a_box_shows_each_piece_and_then_the_box_of_a_full_meter) {
    test::Player game;
    game.toHub(30);
    test::obtain({"C3-C-1003", "C3-C-2003"});
    user().setCollectionDuplicateMeter(18);
    Singleton::sessionFlags().specificComponentsInBox = {"C3-C-1003", "C1-C-5001", "C3-C-2003"};
    openTab(game, "mysteryBoxBtn");
    game.press("mbox_basic/button");
    game.press("purchase_button_free");
    EXPECT_EQ(user().collectionDuplicateMeter(), 28) << "granted before it is shown";

    EXPECT_EQ(openTheBox(game), "Golden Spoon");
    game.wait(1.4);
    EXPECT_EQ(game.textOf("duplicateMeter/meterTF"), "23/20");
    EXPECT_EQ(openTheBox(game), "Wicker Basket");
    EXPECT_EQ(openTheBox(game), "Landing Net");
    EXPECT_EQ(game.textOf("duplicateMeter/meterTF"), "3/20");
    EXPECT_TRUE(game.waitUntil([&game] { return game.showsText("For your spares!"); }, 5));
    openTheBox(game);
    EXPECT_EQ(game.textOf("rareText"), "Epic");
    game.wait(4);
    EXPECT_EQ(game.textOf("meterTF"), "8/20");

    game.press("mbox_basic/button");
    EXPECT_TRUE(game.shows("purchase_button_grey"));
    user().addCurrency(30, "uranium", User::Source::Earned);
    game.press("purchase_button");
    EXPECT_EQ(user().getCurrencyBalance("uranium"), 0);
}

TEST(CollectionsOnScreen, players_who_own_every_piece_read_when_there_is_another_box) {
    test::Player game;
    game.toHub(30);
    for (const auto& [id, piece] : Singleton::collectibleManager().components()) test::obtain({id});
    openTab(game, "mysteryBoxBtn");
    game.press("mbox_basic/button");
    game.press("purchase_button_free");
    for (int gift = 0; gift < 3; ++gift) game.press("RewardPopup/playButton");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("The next free box"); }, 5)) << game.tree();
}

TEST(CollectionsOnScreen, a_card_in_the_store_sells_its_box) {
    test::Player game({.documents = {{"FeaturesConfig", Value::object({{"storeVariant", "control"}})}}});
    game.toHub(30);
    user().addCurrency(25, "uranium", User::Source::Earned);
    user().setCollectionDuplicateMeter(20);
    game.press("storeTab");
    game.wait(3);
    game.press("uraniumTabButton");
    test::scrollTo(game, "mbox-unique-common/purchaseButton");
    game.press("mbox-unique-common/purchaseButton");
    openTheBox(game);
    EXPECT_EQ(user().getCurrencyBalance("uranium"), 5);
    EXPECT_TRUE(game.waitFor("dioramaTab/button"));
    EXPECT_EQ(user().collectionDuplicateMeter(), 20) << "only the list of boxes pays a full meter";
}

TEST(CollectionsOnScreen, an_events_box_is_sold_for_its_currency_while_that_lasts) {
    test::Player game;
    game.toHub(80);
    test::startBoxEvent();
    user().addCurrency(49, "coal", User::Source::Earned);
    NamedPopups::queue("EventMysteryBoxPopup", {.eventId = "catch"});
    game.press("mboxSmallBtn");
    openTheBox(game);
    game.press("mboxSmallBtn");
    EXPECT_EQ(game.textOf("coalText"), "24");
    EXPECT_TRUE(game.shows("smallLockedImg") && !game.shows("tapArea"));
    user().addCurrency(1, "coal", User::Source::Earned);
    EXPECT_FALSE(game.shows("smallLockedImg"));
}

void beginTheLesson(test::Player& game) {
    game.toTitle();
    user().setQuestFTUEShown(true);
    user().setStoreFTUEShown(true);
    user().setNarrativeFTUEShown(true);
    game.toHub(29);
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("A parcel came"); }));
}

TEST(CollectionsOnScreen, the_tutorial_gives_one_box_and_leads_to_the_sets) {
    test::Player game({.tutorials = true});
    beginTheLesson(game);
    // A box that holds the second piece of a set can open an offer for the third, but not during a tutorial.
    // To test this, the player gets one piece of each set before opening a box.
    for (const auto& [id, set] : Singleton::collectibleManager().compsByCollectibleKey())
        test::obtain({set[1].component_id});
    QuestLog& quests = test::startTheFirstQuests();
    // The quests are over, and their prize waits for its popup.
    quests.fromJSONObject(quests.toJSONObject().set("quests_expiration", 1));
    game.wait(1);
    const auto popup = game.open<GenericPopup>("Another", "matter");  // the waiting prize must stay closed
    popup->closePopUp();
    game.wait(1);
    for (const char* button :
         {"QuestBadge", "mysteryBoxBtn", "tutorialBox/purchase_button", "purchase_button_free"})
        game.press(button);
    for (int piece = 0; piece < 3; ++piece) openTheBox(game);
    EXPECT_TRUE(std::ranges::any_of(BoxShelves::onOffer(), &BoxStoreItemVO::isFreeNow)) << "today's own";
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("Three pieces make"); }));
    game.press("collectionsBtn");
    game.wait(1);
    EXPECT_FALSE(Singleton::tutorialManager().active());
    game.press("PendingRewardPopup/claimButton");
    game.press("collection_tea/categoryButton");

    game.restart();
    game.toHub(29);
    game.wait(6);
    EXPECT_FALSE(Singleton::tutorialManager().active());
}

TEST(CollectionsOnScreen, a_player_who_skips_the_lesson_keeps_its_gift) {
    test::Player game({.tutorials = true});
    beginTheLesson(game);
    game.press("QuestBadge");
    game.press("mysteryBoxBtn");
    game.press("tutorial_skip");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("Tap to open!"); }));
    game.restart();  // before the player has seen what it holds
    game.toHub(29);
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("Mystery Box"); }));
    EXPECT_TRUE(std::ranges::any_of(Singleton::collectibleManager().components(), [](const auto& piece) {
        return user().getCollectionValue(piece.first) >= 0;
    }));
}

}  // namespace
