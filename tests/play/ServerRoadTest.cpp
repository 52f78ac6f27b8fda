// The real game and its server.
#include "../features/events/SampleEvents.h"
#include "features/lives/LivesPopups.h"
#include "features/quests/GenericQuestManager.h"
#include "features/store/StoreManager.h"
#include "runtime/files/Folder.h"
#include "services/config/NotchConfigVO.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/gs/state/Wallet.h"
#include "services/player/LifeManager.h"
#include "support/Homecomings.h"
#include "support/Player.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;

static rt::Value copyOnServer(test::Game& game) {
    return rt::parseJson(game.server().command("state " + gs::playerAlias()));
}

TEST(ServerRoad, a_win_arrives_as_a_delta_and_one_without_a_server_arrives_later) {
    test::Player player({.ground = {.live = true}});
    player.toHub(2);
    player.wait(3);
    const std::size_t before = player.server().requests("dsu").size();
    player.winLevelsUpTo(2);
    EXPECT_EQ(copyOnServer(player)["maxLevel"], 3);
    const auto sent = player.server().requests("dsu");
    for (std::size_t i = before; i < sent.size(); ++i) EXPECT_FALSE(sent[i].body["u"].isObject());

    player.server().down();
    player.winLevelsUpTo(3);
    player.server().up();
    EXPECT_TRUE(
        player.waitUntil([&] { return player.server().requests("dsu").back().body.size() == 1; }, 400));
    EXPECT_EQ(copyOnServer(player), Singleton::gs().state());
    EXPECT_EQ(copyOnServer(player)["maxLevel"], 4);
}

TEST(ServerRoad, a_player_who_tries_another_server_finds_both_games_as_they_were) {
    test::Player player;
    player.toHub(6);
    player.enterFromTheHub();
    player.wait(3);
    bool isGone = false;  // from the moment when the server has heard of the win
    player.server().misbehave([&]() -> std::optional<test::Trouble> {
        isGone |=
            rt::toJson(player.server().requests("dsu").back().body).find("coinsBalance") != std::string::npos;
        return isGone ? std::optional<test::Trouble>(test::AnswerLost{}) : std::nullopt;
    });
    player.winWithTheFirstMove();
    player.wait(2);
    player.server().misbehave({});
    player.server().down();
    player.restart();
    player.pressPlay();
    player.winLevelsUpTo(7);
    const int coins = player.coins();
    int coinsThere = 0;
    for (const int level : {1, 2}) {
        player.launchOptions().server = "http://127.0.0.1:1/";  // nobody answers there
        player.restart();
        player.pressPlay();
        EXPECT_EQ(Singleton::user().unlockedLevelId(), level);
        if (level == 1) {
            player.waitForTheBoard();
            player.winAndGoHome();
            coinsThere = player.coins();
        }
        EXPECT_EQ(player.coins(), coinsThere);

        player.launchOptions().server.clear();
        if (level == 2) player.server().up();
        player.restart();
        player.pressPlay();
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 8);
        EXPECT_EQ(player.coins(), coins);
    }
    EXPECT_TRUE(player.waitUntil([&] { return copyOnServer(player) == Singleton::gs().state(); }, 60));
    EXPECT_EQ(player.coins(), coins);
}

// The game takes the server's second name for another server, and gets the copy there. Meanwhile the first
// one's saved game waits, with a win that the server has not received.
TEST(ServerRoad, a_player_who_won_under_both_names_of_a_server_keeps_both_wins_once) {
    test::Player player;
    player.toHub(6);
    Singleton::lifeManager().addInfiniteTime(36'000'000);
    player.wait(3);
    test::closeWhatComes(player);
    const rt::Milliseconds heartsUntil = Singleton::user().get("unlimitedHeartsUntil").toInt64();
    const int coinsOfTheCopy = player.coins();
    player.server().down();
    player.winLevelsUpTo(7);
    const int won = player.coins() - coinsOfTheCopy;
    player.close();
    player.server().up();

    player.launchOptions().server = "https://pier.example/";
    player.restart();
    player.pressPlay();
    player.wait(3);
    test::closeWhatComes(player);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 6);
    player.winLevelsUpTo(6);
    const int wonThere = player.coins() - coinsOfTheCopy;
    player.wait(3);

    player.server().down();
    player.launchOptions().server.clear();
    player.restart();
    player.wait(1);
    player.kill();  // before the server could answer
    player.server().up();

    for (const char* address : {"", "https://pier.example/", "", ""}) {
        player.launchOptions().server = address;
        player.restart();
        player.pressPlay();
        player.wait(3);
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 8) << address;
        EXPECT_EQ(player.coins(), coinsOfTheCopy + won + wonThere) << address;
        EXPECT_EQ(Singleton::user().get("unlimitedHeartsUntil"), heartsUntil) << address;
        EXPECT_EQ(copyOnServer(player), Singleton::gs().state()) << address;
    }
}

TEST(ServerRoad, a_player_who_returns_after_a_kill_has_paid_once) {
    const auto changeALittle = [] { Singleton::user().recordPopupShownTime("ConnectToFacebook"); };
    test::Player player;
    player.toHub(6);
    player.wait(3);
    Singleton::lifeManager().setNumLife(0);
    player.wait(3);
    openLivesPopup();
    player.press("Buy_button");
    changeALittle();  // the server hears of this and of the purchase, but only the purchase is saved at once
    player.wait(0.8);
    const int coins = player.coins();
    player.launchOptions().server = "http://127.0.0.1:1/";  // nobody answers there
    player.kill();
    player.pressPlay();

    player.launchOptions().server.clear();
    player.restart();
    player.wait(0.5);
    changeALittle();
    player.launchOptions().server = "http://127.0.0.1:1/";
    player.restart();  // before the game has sent anything
    player.pressPlay();

    player.launchOptions().server.clear();
    player.restart();
    player.pressPlay();
    player.wait(3);
    EXPECT_EQ(player.coins(), coins);
    EXPECT_EQ(copyOnServer(player), Singleton::gs().state());
}

// On a slow disk, or in earlier versions, a kill could leave such a save.
TEST(ServerRoad, a_player_whose_save_does_not_know_what_was_sent_has_paid_once) {
    const std::string copyAsKnown = "store/com.vantor.gs.state.BaseState.dat";
    test::Player player;
    player.toHub(6);
    player.wait(3);
    const std::string before = player.runtime().storage().read(copyAsKnown).value();
    ASSERT_TRUE(Singleton::user().spendCurrency(30, "coins"));
    player.wait(3);
    const int coins = player.coins();
    ASSERT_FALSE(player.runtime().storage().write(copyAsKnown, before));
    player.launchOptions().server = "http://127.0.0.1:1/";  // nobody answers there
    player.kill();
    player.pressPlay();

    player.launchOptions().server.clear();
    player.restart();
    player.pressPlay();
    EXPECT_EQ(player.coins(), coins);
}

// The operator has restored yesterday's file, or another device began with yesterday's save.
TEST(ServerRoad, a_player_who_returns_to_an_older_copy_loses_nothing) {
    test::Player player;
    player.toHub(2);
    player.winLevelsUpTo(2);
    player.wait(3);
    const test::TestServer::Snapshot yesterday = player.server().snapshot();
    player.winLevelsUpTo(3);
    player.wait(3);
    const int coins = player.coins();
    player.restart();
    player.wait(10);  // the game closes without changes, and does not wait for the answer to its last request
    player.launchOptions().server = "http://127.0.0.1:1/";
    player.restart();
    player.pressPlay();
    player.server().restore(yesterday);

    player.launchOptions().server.clear();
    player.restart();
    player.pressPlay();
    player.wait(5);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 4);
    EXPECT_EQ(player.coins(), coins);
    EXPECT_EQ(copyOnServer(player), Singleton::gs().state());
    EXPECT_THAT(player.complaints(), testing::Not(testing::Contains(testing::HasSubstr("update is null"))));
}

TEST(ServerRoad, a_player_who_deletes_the_account_of_one_server_keeps_the_next_ones) {
    test::Player player;
    player.toHub(2);
    player.winLevelsUpTo(2);
    player.wait(3);
    player.launchOptions().server = "http://127.0.0.1:1/";
    player.restart();
    player.pressPlay();
    ASSERT_FALSE(player.runtime().storage().write("reset.data", "\1"));

    player.launchOptions().server = "https://pier.example/";  // this device has no saved game of it yet
    player.restart();
    player.pressPlay();
    player.wait(5);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3);
    EXPECT_EQ(copyOnServer(player)["unlockedLevelId"], 3);
}

TEST(ServerRoad, its_configuration_changes_a_running_game_and_stays) {
    test::Game game;
    game.toHub();
    game.server().command(R"(config NotchConfig {"generalNotch": 44})");
    Singleton::gs().update();
    game.wait(2);
    EXPECT_EQ(NotchConfigVO::get()->generalNotch, 44);

    game.server().down();
    game.restart();
    game.toTitle();
    EXPECT_EQ(NotchConfigVO::get()->generalNotch, 44);
}

TEST(ServerRoad, a_variant_changes_prices_and_quests_from_the_next_start_until_it_is_undone) {
    const std::string gentle = R"({"enabled": true, "name": "gentle", "configsChanges": {
        "StoreConfig": {"life": {"price_per_unit": 5}},
        "QuestsConfigV2": {"definitions": {"3": {"quantity": 5}}}}})";
    test::Game game;
    game.toHub();
    for (const std::string& variant : {gentle, std::string("{}")}) {
        game.server().command("config ModifierConfig " + variant);
        Singleton::gs().update();
        game.wait(2);
        game.restart();
        game.toHub();
        EXPECT_EQ(Singleton::storeManager().life()->price_per_unit == 5, variant == gentle);
        EXPECT_EQ(Singleton::questManager().getQuestDef("3")->quantity == 5, variant == gentle);
    }
}

TEST(ServerRoad, its_configuration_mends_a_level_and_a_text) {
    test::Player game({.ground = {.live = true}});  // with `live`, `config` refuses unknown documents
    game.toHub(5);
    game.server().command(R"(config episode_1 {"5": {"limit": [{"type": "move", "value": 3}]}})");
    game.server().command(R"(config TextConfig {"play_button_label": {"en-US": "Off we go"}})");
    Singleton::gs().update();
    game.wait(2);
    game.restart();
    game.toTitle();
    EXPECT_TRUE(game.showsText("Off we go"));
    game.toHub(5);
    game.enterFromTheHub();
    EXPECT_EQ(game.textOf("movesLeft"), "3");
}

namespace {

constexpr const char* EARLY_END =
    R"({"events": {"calendar": {"market_20261231": {"endTime": 1798675200001}}}})";

struct Change {
    const char *document, *json, *undo;
};
constexpr Change CHANGES[] = {
    {"HeartRebalanceConfig", R"({"livesRefillCost": 25})", R"({"livesRefillCost": null})"},
    {"episode_4", R"({"62": {"limit": [{"type": "move", "value": 3}]}})", R"({"62": null})"},
    {"TextConfig", R"({"play_button_label": {"en-US": "Off we go"}})", R"({"play_button_label": null})"},
    {"EventsConfigLive", EARLY_END, R"({"events": {"calendar": {"market_20261231": {"endTime": null}}}})"},
    {"RaceEventLiveConfig", R"({"instances": [null, {"amountOfLevels": 10}]})",
     R"({"instances": [null, {"amountOfLevels": null}]})"}};

// Starts the game again, and returns these documents as it has them, beside what the player sees.
rt::Value whatAStartBrings(test::Player& player) {
    rt::Value found = rt::Value::object();
    player.restart();
    player.toTitle();
    found.set("title", player.textOf("playNotLoginButton"));
    player.toHub(62);
    test::closeWhatComes(player);
    found.set("market", Singleton::eventManager().isActive("market_20261231"));
    Singleton::lifeManager().setNumLife(0);
    openLivesPopup();
    player.wait(1);
    found.set("price", player.textOf("buyCostTF"));
    test::closeWhatComes(player);
    Singleton::lifeManager().setNumLife(5);
    player.enterFromTheHub();
    found.set("moves", player.textOf("movesLeft"));
    for (const Change& change : CHANGES)
        found.set(change.document, BootstrapConfig::getConfig(change.document));
    return found;
}

}  // namespace

TEST(ServerRoad, a_change_of_its_configuration_that_is_undone_leaves_nothing_behind) {
    test::Player player({.ground = test::onDay(4)});
    player.toHub(62);  // the first start fetches the day's events
    const rt::Value before = whatAStartBrings(player);
    for (const bool byNull : {true, false}) {
        const auto configure = [&player](std::string document, const char* json) {
            player.server().command("config " + document + " " + json);
        };
        for (const Change& change : CHANGES) configure(change.document, change.json);
        const rt::Value during = whatAStartBrings(player);
        for (const Change& change : CHANGES) configure(change.document, byNull ? change.undo : "{}");
        EXPECT_EQ(player.server().command("config"), "{}");
        const rt::Value after = whatAStartBrings(player);
        for (const auto& [what, value] : before.members()) {
            EXPECT_NE(during[what], value) << what;
            EXPECT_EQ(after[what], value) << what << (byNull ? " by null" : " by {}");
        }
    }
}

TEST(ServerRoad, an_event_that_was_ended_by_mistake_goes_on_in_an_open_game) {
    test::Player player({.ground = test::onDay(4), .documents = test::WITHOUT_THE_RACE});
    player.toHub(62);
    test::comeHome(player);
    constexpr std::string_view AT_ONCE = R"({"events": {"calendar": {"market_20261231": {"endTime": 1}}}})",
                               UNDO = "{}";
    for (const std::string_view change : {std::string_view(EARLY_END), UNDO, AT_ONCE, UNDO}) {
        player.server().command(std::string("config EventsConfigLive ").append(change));
        player.enterFromTheHub();
        player.winAndGoHome();
        player.wait(3);
        test::closeWhatComes(player);
        EXPECT_EQ(player.shows("ETTBadge/fullBadge"), change == UNDO) << change;
    }
    constexpr std::string_view OFF = R"({"events": {"calendar": {"market_20261231": {"enabled": false}}}})";
    for (const std::string_view change : {AT_ONCE, UNDO, OFF, UNDO}) {  // while the player stays at home
        const test::Recorder arrivals(NotificationType::MAP_READY);
        player.server().command(std::string("config EventsConfigLive ").append(change));
        Singleton::gs().update();
        player.wait(5);
        EXPECT_EQ(arrivals.heard.size(), change == UNDO ? 1 : 0) << change;
        test::closeWhatComes(player);
        EXPECT_EQ(player.shows("ETTBadge/fullBadge"), change == UNDO) << change;
    }
    test::walkToTheLevel(player, "ETTBadge");
    player.winAndSee("EventTerritoryCompletePopup");
    EXPECT_EQ(UserEventProgressVO::of("market_20261231").count, 1);
}

// Tries a few mistakes in the server's configuration. bench/slips tries many more.
TEST(ServerRoad, a_slip_in_its_configuration_costs_no_more_than_that_feature) {
    for (const char* slip :
         {R"(FeaturesConfig {"album": false, "dailyLogin": 7})", R"(MainMapConfig {"defaultScreen": false})",
          R"(DioramaProgressionConfig {"dioramas": "__del"})", R"(DioramaChestConfig {"tier_1": "off"})"}) {
        SCOPED_TRACE(slip);
        test::Game game({.ground = {.live = true}});
        game.server().command(std::string("config ") + slip);
        for (int start = 0; start < 2; ++start) {
            if (start > 0) game.restart();
            game.toHub(60);
            EXPECT_TRUE(game.shows("nextLevelButton"));
        }
    }
}

TEST(ServerRoad, a_save_from_before_there_was_a_server_opens_and_is_copied_there) {
    const test::TempFolder folder;
    std::filesystem::copy("tests/play/saves/before_the_server", folder / "store");
    test::Player player({.ground = {.storageFolder = folder.path(), .now = 1'800'000'200'000}});
    for (int start = 0; start < 2; ++start) {
        player.toTitle();
        player.wait(3);
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 2);
        EXPECT_EQ(copyOnServer(player)["levels"]["1"]["score"], 10'830);
        player.pressPlay();
        EXPECT_EQ(player.coins(), 205);
        EXPECT_EQ(Singleton::gs().wallet().getCurrency("coins")->balance("hard"), 100);
        EXPECT_EQ(Singleton::user().getCurrencyBalance("row_breaker"), 2);
        EXPECT_EQ(Singleton::user().getCurrencyBalance("rainbow"), 1);
        EXPECT_EQ(player.hearts(), 3);
        player.restart();
    }
    EXPECT_THAT(player.complaints(), testing::IsEmpty());
}

TEST(ServerRoad, a_silent_server_keeps_nobody_from_the_title) {
    std::vector<rt::Milliseconds> times;
    for (const int silent : {0, 100}) {
        test::Game game;
        for (const char* name : {"srcv", "crossdomain.xml"})
            game.server().trouble(name, test::Silent{}, silent);
        game.toTitle();
        times.push_back(rt::sinceStart());
    }
    EXPECT_EQ(times[0], times[1]);
}
