// The services of the GS client. Each test starts the client with a suitable descriptor.
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "server/Service.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/core/Logger.h"
#include "services/gs/live/CacheManager.h"
#include "services/gs/live/DefaultDLC.h"
#include "services/gs/net/HttpManager.h"
#include "services/gs/net/WatchDog.h"
#include "services/gs/social/IdMapper.h"
#include "services/gs/social/IdentityManager.h"
#include "services/gs/state/Wallet.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::HasSubstr;

namespace {

struct Clients : testing::Test, test::Ground {
    static GS& client() { return Singleton::gs(); }
    static Value descriptor(const char* changes) {
        Value all = parseJson(
            R"({"version": 2, "gameId": "test", "appVersion": "1", "osVersion": "13", "locale": "en",
            "deviceIdentifier": "a", "store": "android", "state0": {"wallet": {"coins": {"soft": 90}}}})");
        const Value wanted = parseJson(changes);
        for (const auto& [key, value] : wanted.members()) all.set(key, value);
        return all;
    }
    bool start(const char* changes = "{}") {
        restartRuntime();
        std::optional<bool> started;
        client().init(descriptor(changes), [&](bool success) { started = success; });
        EXPECT_FALSE(started);
        EXPECT_TRUE(waitUntil([&] { return started.has_value(); }, 40));
        wait(0.2);
        return started == true;
    }
    Value lastBody(const char* name) { return server().requests(name).back().body; }

    Value ask(const char* operation, const char* params = "{}") {
        std::optional<Value> answer;
        client().asyncOp(operation, parseJson(params), [&](const Value& given) { answer = given; });
        EXPECT_FALSE(answer);
        EXPECT_TRUE(waitUntil([&] { return answer.has_value(); }, 40));
        return answer.value_or(Value());
    }

    // Returns the value passed to the success callback, or the error's name.
    template <class F> Value outcomeOf(F call) {
        std::vector<Value> outcomes;
        call([&](const Value& value) { outcomes.push_back(value); },
             [&](const APIError& error) { outcomes.push_back(error.name); });
        wait(2);
        EXPECT_EQ(outcomes.size(), 1);
        return outcomes.empty() ? Value() : outcomes[0];
    }

    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

struct Hen : rt::Object {
    static constexpr std::string_view SERVICE = "Hen";
};
struct Egg : rt::Object, gs::Lifecycle {
    static constexpr std::string_view SERVICE = "Egg";
    explicit Egg(Hen&) {}
    void onStartup() override { ++starts; }
    int starts = 0;
};
const gs::Injectable<Hen> HEN{"test.Hen"};
const gs::Injectable<Egg, Hen> EGG{"test.Egg"};

}  // namespace

// ---- starting ----

TEST_F(Clients, a_descriptor_that_is_of_no_use_is_named_and_leaves_no_client) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"version": 3})", "API descriptor 'version' parameter not specified."},
        {R"({"store": ""})", "Missing required identifier store"},
        {R"({"config0": []})", "Invalid config0: Expected Object, got Array"},
        {R"({"state0": 7})", "Invalid state0"},
        {R"({"platform": "web"})", "Missing socialId in API descriptor"},
        {R"({"version": 1, "syncOps": {"Win": {}}})", "Spec for 'Win' missing class attribute"},
        {R"({"di": {"com.vantor.gs.backend.Backend": "Pigeon"}})",
         "class 'Pigeon' not found (or not public)"},
        {R"({"di": {"com.vantor.gs.backend.Backend": "test.Hen"}})",
         "Unable to coerce type test.Hen to constructor argument #1"},
        {R"({"di": {"com.vantor.gs.backend.Backend": "com.vantor.gs.connection.Connection"}})",
         "Circular dependency"}};
    for (const auto& [changes, message] : cases) {
        const Value wrong = descriptor(changes);
        EXPECT_THAT([&] { client().init(wrong, [](bool) { FAIL(); }); },
                    testing::ThrowsMessage<APIError>(HasSubstr(message)));
        EXPECT_FALSE(client().isInitialized());
        wait(0.1);
    }
    EXPECT_TRUE(start());
    EXPECT_THROW(client().init(descriptor("{}"), [](bool) {}), APIError);
}

TEST_F(Clients, a_service_is_shared_unless_its_binding_says_otherwise_and_starts_once) {
    start(R"({"di": {"Hen": "*test.Hen", "Egg": "test.Egg", "Breakfast": {"ref": "Egg"}}})");
    gs::Injector& services = client().services();
    EXPECT_NE(services.getService("Hen"), services.getService("Hen"));
    EXPECT_EQ(services.getService("Breakfast"), services.getService("Egg"));
    EXPECT_EQ(services.get<Egg>().starts, 1);
}

TEST_F(Clients, two_on_one_server_keep_apart) {
    start();
    client().init(
        descriptor(R"({"deviceIdentifier": "b"})"), [](bool) {}, "2");
    GS& other = *client().getAPI("2");
    client().edit({"name"}, "Ada");
    other.edit({"name"}, "Bo");
    wait(3);
    EXPECT_NE(client().clientId(), other.clientId());
    EXPECT_EQ(server().player("a").post("srcv")["u"]["name"], "Ada");
    EXPECT_EQ(server().player("b").post("srcv")["u"]["name"], "Bo");
    EXPECT_TRUE(runtime().storage().isFolder("store-2"));
}

TEST_F(Clients, a_save_belongs_to_its_server_also_across_a_start_that_names_none) {
    start(R"({"http": {"url": "https://hollowmere.example/gs/"}})");
    client().edit({"name"}, "Ada");
    start();
    EXPECT_EQ(client().state()["name"], "Ada");
    start(R"({"http": {"url": "http://elsewhere.example/gs/"}})");
    EXPECT_FALSE(client().state().has("name"));
    EXPECT_THAT(ask("x")["_error"]["message"].text(), HasSubstr("plain http"));
}

TEST_F(Clients, the_games_language_is_told_to_the_server_and_kept) {
    start();
    const auto told = [&] {
        ask("x");
        return lastBody("x")["_"]["h"]["locale"]["gameLocale"];
    };
    client().setGameLocale("ja-JP");
    EXPECT_EQ(told(), "ja-JP");
    start();
    EXPECT_EQ(told(), "ja-JP");
}

TEST_F(Clients, a_companions_overlays_add_up_and_outlast_the_servers_next_word) {
    start(R"({"config0": {"a": 1}})");
    auto& configuration = client().services().get<gs::Configuration>();
    for (const char* overlay : {R"({"overlay": {"b": 2}})", R"({"overlay": {"-": ["a"], "c": 3}})"})
        configuration.onCompanionDataReceived("update", parseJson(overlay));
    EXPECT_EQ(client().config(), parseJson(R"({"b": 2, "c": 3})"));

    server().command(R"(config d {"e": 4})");
    ask("x");
    EXPECT_EQ(client().config(), parseJson(R"({"c": 3, "d": {"e": 4}})"));
    configuration.onCompanionDataReceived("reset", {});
    EXPECT_FALSE(client().config().has("c"));
}

// ---- operations ----

TEST_F(Clients, an_operation_that_fails_says_why) {
    start(R"({"asyncOps": {"x": {"timeout": 1000}}})");
    const std::pair<test::Trouble, const char*> cases[] = {
        {test::Late{0}, "unknown operation"},
        {test::Late{2000}, "Timeout"},
        {test::Status{502}, "502 - Unknown"},
        {test::Garbled{"<html>"}, "Bad response from server"},
        {test::Garbled{"{}"}, "Unspecified error message"}};
    for (const auto& [trouble, reason] : cases) {
        server().trouble("x", trouble);
        EXPECT_EQ(ask("x")["_error"]["message"], reason);
    }
    client().asyncOp("x", {}, [](const Value&) { FAIL() << "it was called off"; }).cancel();
    wait(2);
    start(R"({"di": {"com.vantor.gs.backend.Backend": "com.vantor.gs.backend.NullBackend"}})");
    EXPECT_EQ(ask("x")["networkResult"], 2);
}

TEST_F(Clients, a_developer_may_run_an_operation_on_the_device_and_see_more_of_the_log) {
    start(R"({"package": "com.fernlight.match", "asyncOps": {"x": {"class": ".gs.ops.CheckDailyLoginOp"}}})");
    client().debug(DebugFlags::LOCAL_ASYNC_OPS);
    EXPECT_EQ(ask("x"), Value::object({{"answer", Value::object()}}));
    EXPECT_TRUE(server().requests("x").empty());

    gs::getLogger("Pump").warn("dry");
    client().debug(DebugFlags::LOGGING, 2);
    gs::getLogger("Pump").warn("wet");
    EXPECT_THAT(complaints(), ElementsAre(HasSubstr("wet")));
}

TEST_F(Clients, a_body_is_zipped_from_200_bytes) {
    start();
    ask("x");
    for (const std::size_t size : {199, 200}) {
        ask("x", ("{\"t\":\"" + std::string(size - 22, 'x') + "\"}").c_str());
        ASSERT_EQ(rt::toJson(lastBody("x")).size(), size);
        EXPECT_EQ(server().requests("x").back().request.header("content-encoding"),
                  size == 200 ? "gzip" : "");
    }
}

TEST_F(Clients, an_answer_serves_again_while_it_is_young_and_when_the_server_is_slow) {
    constexpr const char* TIME = "CheckDailyLoginOp";
    start(R"({"asyncOps": {"CheckDailyLoginOp": {"maxAge": 6, "maxStale": 30, "timeout": 1000}}})");
    const Value first = ask(TIME, R"({"a": 1, "b": 2})");
    wait(5);
    EXPECT_EQ(ask(TIME, R"({"b": 2, "a": 1})"), first);
    EXPECT_NE(ask(TIME), first);
    wait(2);
    server().trouble(TIME, test::Silent{});
    server().trouble(TIME, test::Status{500});
    EXPECT_EQ(ask(TIME, R"({"a": 1, "b": 2})"), first);
    EXPECT_TRUE(ask(TIME, R"({"a": 1, "b": 2})").has("_error"));
}

TEST_F(Clients, a_flood_of_operations_is_refused_for_a_while_whatever_the_configuration) {
    start(R"({"config0": {"__gs": {"ddos": [{"maxCount": 5, "period": 0, "penalty": 1}]}}})");
    for (int call = 0; call < 12; ++call) client().asyncOp("x");
    EXPECT_TRUE(complainedOf("Wrong or missing config for period"));
    wait(39);
    EXPECT_EQ(server().requests("x").size(), 10);
    EXPECT_EQ(ask("x"), parseJson(R"({"_error": {"message": "DDoS Filtered"}})"));
    wait(2);
    EXPECT_TRUE(ask("CheckDailyLoginOp").has("r"));
    EXPECT_TRUE(complainedOf("3 AsyncOps filtered"));
}

TEST_F(Clients, other_addresses_answer_once_with_success_or_the_kind_of_failure) {
    start();
    std::vector<std::string> heard;
    const auto load = [&] {
        client().services().get<gs::HttpManager>().load(
            {.url = std::string(GS::HOME) + "terms",
             .successCallback = [&](const auto& response) { heard.push_back(std::to_string(response.code)); },
             .errorCallback = [&](const auto& error) { heard.push_back(error.message); }});
        wait(11);
    };
    for (const test::Trouble& trouble :
         std::vector<test::Trouble>{test::Status{201}, test::Status{204}, test::Silent{}}) {
        server().trouble("terms", trouble);
        load();
    }
    server().down();
    load();
    client().debug(DebugFlags::FAKE_OFFLINE);
    load();
    EXPECT_THAT(heard,
                ElementsAre("201", "General HTTP Error", "Request timeout", "I/O Error", "Load Error"));
}

TEST_F(Clients, the_watchdog_barks_once_after_a_quiet_spell) {
    start(R"({"watchdog": {"enabled": true, "once": false}})");
    for (int kick = 0; kick < 3; ++kick) {
        client().watchdog().kick();
        wait(4);
    }
    EXPECT_TRUE(server().requests("nop").empty());
    wait(20);
    EXPECT_EQ(server().requests("nop").size(), 1);
}

TEST_F(Clients, a_statement_that_fires_too_often_is_reported_once_and_no_secret_is_logged) {
    start(R"({"config0": {"logging": {".default": 0}}})");
    for (int i = 0; i < 7; ++i) gs::getLogger("Pump").info("stroke %s", i);
    client().identityManager().sendAuthCode(
        "ada@pier.example", [](const Value&) {}, [](const APIError&) {});
    for (int i = 0; i < 4; ++i) ask("x");
    const std::string log = server().command("log");
    EXPECT_THAT(log, testing::ContainsRegex("stroke 3.*spammy error found in Pump.*stroke 6"));
    EXPECT_EQ(log.find("found in Pump"), log.rfind("found in Pump"));
    EXPECT_THAT(log, testing::AllOf(HasSubstr("id.sendAuthCode"), Not(HasSubstr("ada@")),
                                    Not(HasSubstr(client().clientId()))));
}

// ---- the wallet ----

TEST_F(Clients, coins_are_spent_pocket_by_pocket_and_their_own_record_wins) {
    start();
    client().persist("com.vantor.gs.currency.CoinsCurrency", 0,
                     parseJson(R"({"cl": 5, "cf": 10, "cp": 20})"));
    gs::Currency* coins = client().wallet().getCurrency("coins");
    EXPECT_FALSE(coins->consume(36));
    EXPECT_FALSE(coins->consume(-1));
    EXPECT_TRUE(coins->consume(12));
    EXPECT_THROW(coins->add(0, "soft"), APIError);
    EXPECT_THROW(coins->add(5, "legacy"), APIError);
    EXPECT_THROW(coins->add(5, "found"), APIError);
    EXPECT_TRUE(coins->migrate(100));
    EXPECT_TRUE(coins->consume(100));

    start();
    coins = client().wallet().getCurrency("coins");
    EXPECT_FALSE(coins->migrate(100));
    EXPECT_THAT((std::array{coins->balance("legacy"), coins->balance("hard"), coins->balance("soft")}),
                ElementsAre(0, 13, 10));
    coins->add(INT32_MAX, "soft");
    EXPECT_EQ(coins->balance(), INT32_MAX);
    EXPECT_EQ(client().wallet().getCurrency("gems"), nullptr);
}

// ---- profiles and accounts ----

TEST_F(Clients, a_profile_has_a_plain_name_until_the_server_has_confirmed_another) {
    start();
    const std::string alias = server::Call::aliasOf(client().clientId());
    EXPECT_EQ(client().displayManager().displayName(), "vantor" + alias.substr(5));
    const auto rename = [&](auto... then) { client().displayManager().changeDisplayName("Ada", then...); };
    server().trouble("id.name", test::Garbled{R"({"s": true, "r": {"r": {"error": 0}}})"});
    EXPECT_EQ(outcomeOf(rename), "APIError");
    EXPECT_EQ(outcomeOf(rename)["n"], "Ada");
    server().down();
    start();
    EXPECT_EQ(client().displayManager().displayName(), "Ada");
    EXPECT_TRUE(client().displayManager().displayImage().ends_with("/vantor/avatar/default.png"));
}

TEST_F(Clients, an_account_goes_from_pending_to_active_and_takes_over_the_social_id) {
    start();
    gs::IdentityManager& accounts = client().identityManager();
    using enum gs::IdentityManager::OnLogout;
    constexpr const char* ADA = "Ada@Pier.example";
    std::string code = "wrong";
    const auto authorize = [&](auto... then) {
        accounts.authorize(ADA, {.code = code, .login = true}, then...);
    };
    const auto identity = [&](auto... then) { client().idMapper().getIdentity(then...); };

    EXPECT_EQ(outcomeOf(identity), "UserNotSociallyConnectedError");
    EXPECT_EQ(outcomeOf(authorize), "NotPendingError");
    outcomeOf([&](auto... then) { accounts.sendAuthCode(ADA, then...); });
    EXPECT_EQ(outcomeOf(authorize), "InvalidAuthCodeError");

    client().setSocialId("fb1");
    wait(2);
    code = server().command("code ada@pier.example");
    outcomeOf([&](auto... then) {
        authorize(then...);
        wait(2);
        EXPECT_FALSE(accounts.hasActive()) << "it waits for the other network to go";
        client().setSocialId("");
    });
    EXPECT_EQ(accounts.activeId(), "ada@pier.example");
    EXPECT_EQ(client().socialId(), "tg" + accounts.accountMappings()["ada@pier.example"].toString());
    EXPECT_EQ(outcomeOf(identity), Value::object());
    EXPECT_EQ(outcomeOf([&](auto... then) { accounts.forget(ADA, then...); }), "IsActiveError");

    outcomeOf([&](auto... then) { accounts.logout(Forget, then...); });
    EXPECT_EQ(client().socialId(), "");
    EXPECT_EQ(outcomeOf([&](auto... then) { accounts.login(ADA, Remember, then...); }), "NotAuthorizedError");
}

TEST_F(Clients, an_account_that_is_authorised_is_logged_into_later_and_forgotten_on_wish) {
    start();
    gs::IdentityManager& accounts = client().identityManager();
    using enum gs::IdentityManager::OnLogout;
    constexpr const char* ADA = "Ada@Pier.example";
    outcomeOf([&](auto... then) { accounts.sendAuthCode(ADA, then...); });
    const std::string code = server().command("code ada@pier.example");
    outcomeOf([&](auto... then) { accounts.authorize(ADA, {.code = code}, then...); });
    EXPECT_FALSE(accounts.hasActive());
    EXPECT_EQ(outcomeOf([&](auto... then) { accounts.getAccountInfo(ADA, then...); }),
              parseJson(R"({"authorized": true, "pending": false})"));

    const auto logIn = [&](auto onLogout) {
        return outcomeOf([&](auto... then) { accounts.login(ADA, onLogout, then...); });
    };
    EXPECT_EQ(logIn(Remember), Value::object());
    outcomeOf([&](auto... then) { accounts.logout(Remember, then...); });
    EXPECT_TRUE(accounts.authorizedAccounts().has("ada@pier.example"));
    logIn(Remember);
    EXPECT_EQ(outcomeOf([&](auto... then) { accounts.sync(then...); })["activeId"], "ada@pier.example");
    logIn(Forget);
    EXPECT_EQ(lastBody("id.updateLogout")["p"], parseJson(R"({"f": true})"));
    outcomeOf([&](auto... then) { accounts.logout(Remember, then...); });
    EXPECT_EQ(logIn(Remember), "NotAuthorizedError");
    EXPECT_EQ(client().socialId(), "");
}

TEST_F(Clients, a_player_is_known_by_other_ids_and_shows_others_a_picture) {
    start();
    server().player("b").call("x");
    client().setSocialId("fb1");
    wait(2);
    gs::IdMapper& ids = client().idMapper();
    const auto add = [&](const char* id) {
        return outcomeOf([&](auto... then) { ids.addMapping(id, then...); });
    };
    const auto identities = [&] {
        return outcomeOf([&](auto... then) { ids.getIdentities({"fb1", "fb9"}, then...); });
    };
    EXPECT_EQ(add("fb9"), "IdentifierDoesNotExistError");
    EXPECT_EQ(add("fb1"), parseJson(R"({"fb1": true})"));
    EXPECT_EQ(identities(), parseJson(R"({"fb1": {"fb1": true}})"));
    outcomeOf([&](auto... then) { ids.deleteMapping("fb1", then...); });
    EXPECT_EQ(identities(), parseJson(R"({"fb1": {}})"));

    gs::IdentityManager& profile = client().identityManager();
    outcomeOf([&](auto... then) { profile.changeDisplayImage("ada.png", then...); });
    EXPECT_EQ(profile.displayImage(), "ada.png");
    EXPECT_EQ(outcomeOf([&](auto... then) {
                  profile.getDisplayInfo(parseJson(R"({"fb1": 1, "fb9": 1})"), then...);
              }),
              parseJson(R"({"info": {"fb1": {"i": "ada.png"}}})"));
}

// ---- files ----

TEST_F(Clients, cached_files_outlive_a_restart_expire_and_give_way_least_read_first) {
    constexpr const char* ROOMY =
        R"({"config0": {"__gs": {"cache": {"enabled": true, "maxUsage": 100, "timeout": 20000}}}})";
    start(ROOMY);
    for (const char* key : {"../a b", "b", "c"}) {
        client().cache().cache(key, std::string(30, key[0]));
        wait(1);
    }
    EXPECT_TRUE(runtime().storage().exists("assets/..%2Fa%20b"));

    start(ROOMY);
    gs::CacheManager& cache = client().cache();
    std::string heard;
    probe->on(cache, gs::CacheEvent::ASSET_FOUND,
              [&](const gs::CacheEvent& hit) { heard = *hit.asset->object; });
    probe->on(cache, gs::CacheEvent::ASSET_CACHE_FAILURE,
              [&](const gs::CacheEvent& event) { heard = event.error; });
    cache.getAsset("../a b");
    wait(1);
    EXPECT_EQ(heard, std::string(30, '.'));
    cache.cache("d", std::string(10, 'd'));
    wait(1);
    EXPECT_EQ(heard, "FileSystem does not have enough space");
    EXPECT_THAT((std::array{cache.hasAsset("../a b"), cache.hasAsset("b"), cache.hasAsset("c")}),
                ElementsAre(true, false, true));

    wait(20);
    EXPECT_FALSE(cache.hasAsset("c"));
    start(ROOMY);
    client().cache();
    wait(1);
    EXPECT_THAT(runtime().storage().list("assets"), testing::IsEmpty());
}

TEST_F(Clients, a_download_begins_only_when_the_backend_is_there) {
    const auto native = rt::make<rt::EventDispatcher>();
    std::vector<std::string> heard;
    const auto begin = [&](gs::NEXHandler::Arguments given) {
        heard.push_back(given[0].toString() + " " + given[1].toString());
        return Value();
    };
    const gs::NEXHandler::Extension downloader(gs::DLC::NATIVE_DOWNLOADER, {{"start", begin}},
                                               [&]() -> rt::EventDispatcher& { return *native; });
    start(R"({"config0": {"__gs": {"dlc": {"winter": {"manifest": "m"}}}}})");
    for (const auto& message : {gs::DLCEvent::INIT_ERROR, gs::DLCEvent::DLC_FINISHED})
        probe->on(client().dlc(), message, [&](const gs::DLCEvent& event) {
            heard.push_back(event.dlcId + std::to_string(event.errorCode));
        });

    server().trouble("nop", test::Silent{});
    client().dlc().start();
    wait(6);
    client().dlc().start("winter", "other");
    wait(1);
    native->sendText("event_dlc_finished", parseJson(R"({"id": "winter"})"));
    EXPECT_THAT(heard, ElementsAre("default-113", R"(winter {"manifest":"m"})", "winter-1"));
}

// ---- other descriptors ----

TEST_F(Clients, protocol_1_confirms_its_operations_in_groups_and_recovers_from_a_lost_answer) {
    start(R"({"version": 1})");
    const auto earn = [](int gems) {
        client().syncOp("UpdateCurrencyOp", Value().set({"currencies", "gems"}, gems));
    };
    EXPECT_THROW(client().edit({"a"}, 1), APIError);
    EXPECT_THROW(client().syncOp("Fly"), APIError);
    for (const int gems : {1, 2, 3}) earn(gems);
    wait(1);
    EXPECT_EQ(lastBody("stu")["sn"], 3);
    EXPECT_EQ(lastBody("stu")["sd"], parseJson(R"([["u.currencies", {"gems": 3}]])"));

    server().trouble("stu", test::AnswerLost{});
    earn(4);
    wait(1);
    start(R"({"version": 1})");
    earn(5);
    wait(1);
    EXPECT_EQ(lastBody("stu")["s"]["u"]["currencies"]["gems"], 5);

    bool connected = false;
    client().socialConnect("facebook", "7", [&](bool success) { connected = success; });
    EXPECT_THROW(client().socialSync({}), APIError);
    wait(1);
    EXPECT_TRUE(connected);
    EXPECT_EQ(client().socialId(), "fb7");
    earn(6);
    client().syncOp("UpdateQuestsOp", parseJson(R"({"daily": {"wins": 1}})"));
    EXPECT_EQ(client().state()["quests"]["daily"]["wins"], 1);
    wait(1);
    EXPECT_EQ(server().player("a").post("srcv")["u"], client().state());

    int moored = 0;
    client().registerGameEvent("moored", [&] { ++moored; });
    probe->on(client(), GSEvent::SOCIAL_DISCONNECT, [] { client().fireGameEvent("moored"); });
    client().socialDisconnect([&](bool success) { connected = !success; });
    wait(1);
    EXPECT_FALSE(connected);
    EXPECT_EQ(client().socialId(), "");
    EXPECT_EQ(moored, 1);
}

TEST_F(Clients, a_web_page_gets_its_state_and_its_store_from_the_server_or_fails_to_start) {
    constexpr const char* WEB = R"({"platform": "web", "socialId": "fb7"})";
    ASSERT_TRUE(start(WEB));
    client().edit({"maxLevel"}, 4);
    client().wallet().getCurrency("coins")->add(10, "hard");
    client().persist("a.dotted.key", 0, 7);
    wait(3);
    EXPECT_TRUE(lastBody("wsu").has("a"));

    ASSERT_TRUE(start(WEB));
    EXPECT_EQ(client().state()["maxLevel"], 4);
    EXPECT_EQ(client().wallet().getCurrency("coins")->balance(), 100);
    EXPECT_EQ(client().recover("a.dotted.key"), 7);
    EXPECT_FALSE(runtime().storage().exists("store"));

    ASSERT_TRUE(start(R"({"platform": "web", "socialId": "fb7", "version": 1})"));
    client().syncOp("UpdateCurrencyOp", parseJson(R"({"currencies": {"gems": 1}})"));
    wait(1);
    EXPECT_EQ(lastBody("stu")["v"], 1);

    server().trouble("sbs", test::Silent{});
    EXPECT_FALSE(start(WEB));
    EXPECT_FALSE(client().isInitialized());
}

TEST_F(Clients, a_save_moves_from_the_oldest_store_through_the_single_file_into_todays) {
    constexpr const char* SINGLE_FILE =
        R"({"di": {"com.vantor.gs.store.Store": "com.vantor.gs.store.FileStoreV1"}})";
    server().down();
    start(R"({"platform": "desktop"})");
    client().edit({"maxLevel"}, 4);
    for (const char* next : {SINGLE_FILE, SINGLE_FILE, "{}"}) {
        start(next);
        EXPECT_EQ(client().state()["maxLevel"], 4) << next;
        client().reset();
        ASSERT_FALSE(runtime().storage().write("gs-persist.dat", "torn"));
    }
}

TEST_F(Clients, may_ask_for_either_protocol_by_its_own_name) {
    start(R"({"enableModernState": true})");
    client().edit({"maxLevel"}, 4);
    EXPECT_EQ(client().stateV2().userState()["maxLevel"], 4);
    wait(2);
    EXPECT_EQ(server().player("a").post("srcv")["u"]["maxLevel"], 4);
}

TEST_F(Clients, the_other_stores_say_when_they_cannot_write_and_catch_up) {
    const std::pair<const char*, std::string> cases[] = {
        {R"({"platform": "desktop"})", "objects/com.vantor.gs.persist"},
        {R"({"di": {"com.vantor.gs.store.Store": "com.vantor.gs.store.FileStoreV1"}})", "gs-persist.new"}};
    server().down();
    for (const auto& [store, file] : cases) {
        start(store);
        int failures = 0;
        probe->on(client(), GS::STORAGE_FAILURE, [&] { ++failures; });
        probe->on(client().persistence(), Persistence::ERROR, [&] { ++failures; });
        ASSERT_FALSE(runtime().storage().write(file + ".tmp/in the way", ""));
        client().edit({"file"}, file);
        wait(1);
        EXPECT_GT(failures, 0) << file;

        runtime().storage().remove(file + ".tmp");
        client().edit({"again"}, file);
        wait(1);
        start(store);
        EXPECT_EQ(client().state()["file"], file);
    }
}

TEST_F(Clients, a_web_page_that_is_asked_to_keeps_pinging_and_takes_the_servers_changes) {
    server().lie("sbs", [](Value reply) { return reply.set({"p", "p"}, 3000); });
    start(R"({"platform": "web", "socialId": "fb7"})");
    wait(2);
    const std::size_t settled = server().requests("rsc").size();
    server().lie("rsc", [](Value reply) { return reply.set("d", parseJson(R"([["gift", {"d": 5}]])")); });
    wait(7);
    EXPECT_EQ(server().requests("rsc").size(), settled + 2);
    EXPECT_EQ(lastBody("rsc")["d"], Value::array());
    EXPECT_EQ(client().recover("gift"), 5);
}
