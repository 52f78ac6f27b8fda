// Clans, chat, gifts, trade and votes, with two games on one server.
#include "data/formats/Json.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/social/ChatManager.h"
#include "services/gs/social/ClanManager.h"
#include "services/gs/social/Gifting.h"
#include "services/gs/social/Rating.h"
#include "services/gs/social/Trading.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::HasSubstr;

namespace {

// Runs two clients, Ada's and Bo's, in one process against one test server. A test starts both,
// lets one of them act through outcomeOf or a helper, and then checks what the other has learned.
// News travels with responses, so the helpers make both clients send a request before results are
// compared. Chats builds on this with a shared clan whose id is also the chat's topic. The clients
// belong to the current runtime, so listeners have to be registered again after a restart.
struct TwoPlayers : testing::Test, test::Ground {
    static GS& ada() { return Singleton::gs(); }
    // This client exists once start has initialised the second instance under the name "2".
    static GS& bo() { return *Singleton::gs().getAPI("2"); }
    // Looks the service up at each call, so that a test does not hold on to one from before a
    // restart.
    template <class Service> static Service& of(GS& player) { return player.services().get<Service>(); }
    static gs::ClanManager& clans(GS& player) { return of<gs::ClanManager>(player); }

    // Starts the clients of both players, or restarts them.
    void start(const char* chat = R"({"url": "https://hollowmere.example/chat"})") {
        wait(2);
        restartRuntime();
        for (const char* device : {"a", "b"}) {
            const Value descriptor = parseJson(R"({"version": 2, "gameId": "test", "appVersion": "1",
                "osVersion": "13", "locale": "en", "store": "android"})");
            // Copies the descriptor, so that the settings for one device do not leak into the
            // other. Device "b" gets its own instance, while "a" takes the default one.
            Singleton::gs().init(
                Value(descriptor).set("deviceIdentifier", device).set("chat", parseJson(chat)), [](bool) {},
                device == std::string("b") ? "2" : "");
            wait(1);
        }
        for (GS* player : {&ada(), &bo()}) clans(*player);
        hearNews();
    }
    // The server sends news only with the response to a request.
    void hearNews() {
        for (GS* player : {&ada(), &bo()}) player->asyncOp("x");
        wait(1);
    }

    // Returns the value passed to the success callback, or the error's name.
    template <class F> Value outcomeOf(F call) {
        // Collects into a list so that a second callback, or both kinds, would be noticed. The
        // size is checked after the news has been heard, which gives a late callback time to show
        // up. Callers take both callbacks as then... and pass them on to the method under test.
        std::vector<Value> outcomes;
        call([&](const Value& value) { outcomes.push_back(value); },
             [&](const APIError& error) { outcomes.push_back(error.name); });
        waitUntil([&] { return !outcomes.empty(); });
        hearNews();
        EXPECT_EQ(outcomes.size(), 1);
        return outcomes.empty() ? Value() : outcomes[0];
    }

    rt::Ref<gs::Clan> foundClan(GS& player, const char* data = "{}") {
        rt::Ref<gs::Clan> founded;
        clans(player).createWithData(
            "The Reeds", parseJson(data), [&](const rt::Ref<gs::Clan>& clan) { founded = clan; },
            [](const APIError& error) { ADD_FAILURE() << error.what(); });
        // The callbacks write to a local variable, so the answer has to arrive during these
        // rounds. After a failure the result is null.
        hearNews();
        hearNews();
        return founded;
    }
    rt::Ref<gs::Clan> search(GS& player, const char* name) {
        std::vector<rt::Ref<gs::Clan>> found;
        clans(player).search(
            Value::array({Value::array({"name", name})}), Value::array({"-createdAt"}), 10, 0,
            [&](const std::vector<rt::Ref<gs::Clan>>& all) { found = all; },
            [](const APIError& error) { ADD_FAILURE() << error.what(); });
        wait(1);
        // Returns null for no match and also for several, so a test that uses the result relies on
        // the name being unique.
        return found.size() == 1 ? found[0] : nullptr;
    }
    // Ada founds the clan, and Bo joins it.
    rt::Ref<gs::Clan> shareAClan() {
        start();
        foundClan(ada());
        outcomeOf([&](auto... then) { search(bo(), "Reeds")->join({}, then...); });
        return clans(ada()).currentClan();
    }
    static int rankOfBo() {
        return clans(ada()).currentClan()->players()[clans(bo()).userId()]["rank"].toInt(-1);
    }

    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

}  // namespace

// ---- clans ----

TEST_F(TwoPlayers, found_a_clan_join_it_and_rule_it) {
    start();
    std::vector<std::string> heard;
    // Kept as a lambda because it has to run again for the new manager after the restart. An event
    // may come without a clan object, in which case its clanId is used.
    const auto listen = [&] {
        for (const auto& message : {gs::ClanManagerEvent::CONNECT, gs::ClanManagerEvent::DISCONNECT})
            probe->on(clans(bo()), message, [&, name = message.name](const gs::ClanManagerEvent& event) {
                heard.push_back(std::string(name.text()) + (event.clan ? event.clan->id() : event.clanId));
            });
    };
    listen();
    const std::string clanId =
        foundClan(ada(), R"({"joinPermission": 1, "motto": "Ahoy", "data": {"wins": 1}})")->id();
    const auto clan = [this] { return clans(ada()).currentClan(); };
    const std::string bosId = clans(bo()).userId();
    EXPECT_EQ(clan()->players()[clans(ada()).userId()]["rank"], int(gs::Rank::LEADER));
    EXPECT_EQ(search(bo(), "Rushes"), nullptr);
    const auto seen = search(bo(), "Reeds");
    EXPECT_EQ(seen->motto(), "Ahoy");
    EXPECT_EQ(seen->data(), Value::object()) << "that is for those inside";

    // With joinPermission 1 joining leaves a request that waits for the leader. Bo's own data
    // travels with it and appears in the clan's player list once Ada accepts.
    outcomeOf([&](auto... then) { seen->join(parseJson(R"({"hello": 1})"), then...); });
    EXPECT_FALSE(clans(bo()).currentClan());
    EXPECT_TRUE(clans(bo()).requests().has(clanId));
    outcomeOf([&](auto... then) { clan()->accept(bosId, {}, then...); });
    EXPECT_EQ(clans(bo()).currentClan()->data()["wins"], 1);
    EXPECT_EQ(clan()->players()[bosId]["data"]["hello"], 1);
    EXPECT_FALSE(clans(bo()).requests().has(clanId));

    const auto bosClan = [this] { return clans(bo()).currentClan(); };
    // The same call is tried as a member, where it is refused, and as an admin, where it succeeds.
    const auto rename = [&](auto... then) { bosClan()->changeName("The Rushes", then...); };
    EXPECT_EQ(outcomeOf(rename), "NotAuthorizedError");
    outcomeOf([&](auto... then) { clan()->promote(bosId, gs::Rank::ADMIN, then...); });
    EXPECT_EQ(outcomeOf(rename), Value::object());
    // The key "a.b" has to stay one key and must not be split into a path.
    outcomeOf([&](auto... then) { bosClan()->updateData(parseJson(R"({"wins": 2, "a.b": [3]})"), then...); });
    EXPECT_EQ(clan()->displayName(), "The Rushes");
    EXPECT_EQ(clan()->data(), parseJson(R"({"wins": 2, "a.b": [3]})"));

    // Bo's user id must come from what his client stored, as the server cannot be reached during
    // the start. The long wait then lets the client connect by itself.
    server().down();
    start();
    listen();
    EXPECT_EQ(clans(bo()).userId(), bosId);
    server().up();
    wait(40);
    EXPECT_EQ(bosClan()->displayName(), "The Rushes");

    outcomeOf([&](auto... then) { clan()->ban(bosId, 5000, {}, then...); });
    EXPECT_FALSE(bosClan());
    EXPECT_TRUE(clans(bo()).bans().has(clanId));
    EXPECT_EQ(outcomeOf([&](auto... then) { search(bo(), "Rushes")->join({}, then...); }),
              "AlreadyBannedError");
    // One connection and one disconnection in all: the restart in between reports neither.
    EXPECT_THAT(heard, ElementsAre("connect" + clanId, "disconnect" + clanId));

    outcomeOf([&](auto... then) { clan()->leave(then...); });
    EXPECT_EQ(search(ada(), "Rushes"), nullptr) << "nobody is left";
    restartRuntime();
    EXPECT_THROW(seen->leave([](const Value&) {}, [](const APIError&) {}), APIError);
}

TEST_F(TwoPlayers, invite_each_other_and_take_back_what_they_said) {
    start();
    const std::string clanId = foundClan(ada(), R"({"joinPermission": 2, "region": 3})")->id();
    const std::string bosId = clans(bo()).userId();
    const auto clan = [this] { return clans(ada()).currentClan(); };
    const auto join = [this](auto... then) { search(bo(), "Reeds")->join({}, then...); };
    const auto invite = [&](auto... then) { clan()->invite(bosId, parseJson(R"({"as": "cook"})"), then...); };

    // With joinPermission 2 a player needs an invitation. Taking it back closes the clan again,
    // and a second invitation while one is open is an error of its own.
    EXPECT_EQ(outcomeOf(join), "NotInvitedError");
    EXPECT_EQ(outcomeOf(invite), Value::object());
    EXPECT_EQ(outcomeOf(invite), "AlreadyInvitedError");
    EXPECT_EQ(clans(bo()).invites()[clanId]["name"], "The Reeds");
    outcomeOf([&](auto... then) { clan()->uninvite(bosId, then...); });
    EXPECT_EQ(clans(bo()).invites(), Value::object());
    EXPECT_EQ(outcomeOf(join), "NotInvitedError");
    outcomeOf(invite);
    outcomeOf(join);
    // What the invitation carried becomes the player's data in the clan, and the pending entry
    // goes away.
    EXPECT_EQ(clan()->players()[bosId]["data"]["as"], "cook");
    EXPECT_TRUE(clan()->pending().empty());

    outcomeOf([&](auto... then) { clan()->promote(bosId, gs::Rank::ADMIN, then...); });
    outcomeOf([&](auto... then) { clan()->demote(bosId, gs::Rank::MEMBER, then...); });
    EXPECT_EQ(rankOfBo(), int(gs::Rank::MEMBER));
    outcomeOf([&](auto... then) {
        clans(bo()).currentClan()->update("", parseJson(R"({"as": "waiter"})"), then...);
    });
    EXPECT_EQ(clan()->players()[bosId]["data"]["as"], "waiter");

    // The ban is tested under PROTECTED, where anybody else could file a request, so the refusal
    // comes from the ban and not from a missing invitation. Once it is lifted, the same call files
    // a request.
    outcomeOf([&](auto... then) { clan()->ban(bosId, 5e6, {}, then...); });
    outcomeOf([&](auto... then) { clan()->changeJoinPermission(rt::JoinPermission::PROTECTED, then...); });
    EXPECT_EQ(outcomeOf(join), "AlreadyBannedError");
    outcomeOf([&](auto... then) { clan()->unban(bosId, then...); });
    EXPECT_EQ(clans(bo()).bans(), Value::object());
    outcomeOf(join);
    EXPECT_TRUE(clans(bo()).requests().has(clanId));
    outcomeOf([&](auto... then) { clan()->decline(bosId, then...); });
    EXPECT_EQ(clans(bo()).requests(), Value::object());
    EXPECT_FALSE(clans(bo()).currentClan());
}

TEST_F(TwoPlayers, find_clans_in_the_order_they_ask_for) {
    start();
    const std::tuple<const char*, const char*, int> founders[] = {
        {"c", "Reeds", 3}, {"d", "Reeds", 10}, {"e", "Alders", 10}};
    // The clans are founded by direct calls to the server, without a client. Each motto is the
    // founder's device, so the mottos joined together spell out the order of a result.
    for (const auto& [device, name, region] : founders) {
        Value data = Value::object({{"name", name}, {"motto", device}, {"region", region}});
        server().player(device).call("clan.create", Value::object({{"data", data}}));
    }
    const auto found = [&](const char* ordering) {
        std::string mottos;
        clans(ada()).search(
            Value::array(), parseJson(ordering), 10, 0,
            [&](const std::vector<rt::Ref<gs::Clan>>& all) {
                for (const auto& clan : all) mottos += clan->motto();
            },
            [](const APIError& error) { ADD_FAILURE() << error.what(); });
        wait(1);
        return mottos;
    };
    // Alders comes before Reeds, which gives e first; the motto then decides between the two
    // Reeds, c before d. With both keys reversed the order is exactly the opposite.
    EXPECT_EQ(found(R"(["name", "motto"])"), "ecd");
    EXPECT_EQ(found(R"(["-name", "-motto"])"), "dce");
}

TEST_F(TwoPlayers, cannot_do_on_the_server_what_their_games_would_forbid) {
    const std::string clan = shareAClan()->id();
    const Value leader = clans(ada()).userId();
    const test::TestServer::Player bo = server().player("b"), eve = server().player("eve");
    // Bo is a plain member and sends these requests himself, past the checks of his client. Each
    // case names an operation, its parameters and the error number expected. The leader's id is
    // added as the target, and the clan's id as the clan meant.
    const std::tuple<const char*, const char*, int> cases[] = {
        {"clan.kick", "{}", 3},
        {"clan.promote", R"({"rank": -1})", 4},
        {"clan.updateClan", R"({"data": {"name": "Mine"}})", 3},
        {"clan.updateClan", R"({"data": {"players": {}}})", 3},
        {"clan.create", R"({"data": {"name": "Another"}})", 15}};
    for (const auto& [operation, params, error] : cases) {
        const Value body =
            Value::object({{"n", operation}, {"p", parseJson(params).set("id", clan).set("player", leader)}});
        const Value answer = bo.post("aOp", body)["r"];
        // The error number can stand in the answer itself or one level down in r. For clan.create
        // it is read from the answer unless error is an object there; for the others it is read
        // from r whenever r is an object.
        EXPECT_EQ(answer[operation == std::string("clan.create") ? "error" : "r"].isObject()
                      ? answer["r"]["error"]
                      : answer["error"],
                  error)
            << operation;
    }
    Value wanted = Value::object({{"id", clan}, {"gid", clan}});
    // Works on a copy, so that the delta does not end up in the gift.list request that uses the
    // same value.
    EXPECT_EQ(eve.call("clan.updateData", Value(wanted).set("delta", Value::array()))["error"], 1);
    EXPECT_EQ(eve.call("gift.list", wanted)["error"], 1);
    // Wraps the number 1 in twenty nested objects, to get a value the server has to turn down.
    Value deep = 1;
    for (int level = 0; level < 20; ++level) deep = Value::object({{"a", deep}});
    bo.call("clan.updateData", wanted.set("delta", Value::array({Value::array({"a", deep})})));
    hearNews();
    EXPECT_EQ(clans(ada()).currentClan()->data(), Value::object()) << "it would not fit into a reply";
}

TEST_F(TwoPlayers, follow_a_clans_versions_one_by_one_and_fetch_it_when_they_miss_one) {
    const auto clan = shareAClan();
    hearNews();
    const int version = clan->toObj()["v"].toInt();
    // Sends Ada a clan change as the server would and returns how many times her client fetched
    // the clan because of it. 0 means that the delta was either applied or ignored.
    const auto push = [&](int newVersion, const char* delta) {
        const std::size_t fetches = server().requests("clan.fetch").size();
        server().command(
            "push " + clans(ada()).userId() + " VANTOR_CLAN_CHANGE " +
            rt::toJson(Value::object({{"id", clan->id()}, {"v", newVersion}, {"d", parseJson(delta)}})));
        hearNews();
        return server().requests("clan.fetch").size() - fetches;
    };
    // A version the client already has is ignored, and the motto stays empty. The next number is
    // applied directly. Neither needs a fetch.
    EXPECT_EQ(push(version, R"([["motto", "old"]])"), 0);
    EXPECT_EQ(clan->motto(), "");
    EXPECT_EQ(push(version + 1, R"([["motto", "new"]])"), 0);
    EXPECT_EQ(clan->motto(), "new");

    server().lie("clan.fetch", [&](Value reply) {
        return reply.set({"r", "r"},
                         Value::object({{"v", version + 3}, {"d", parseJson(R"([["motto", "newer"]])")}}));
    });
    // The client is at version + 1, so version + 2 is missing. It does not apply this delta but
    // fetches the clan once, and the altered reply brings it to version + 3.
    EXPECT_EQ(push(version + 3, "[]"), 1);
    EXPECT_EQ(clan->motto(), "newer");

    // After a delta that does not fit, the whole clan is requested. If that never arrives, the old copy stays
    // and can still be updated.
    server().lie("clan.fetch", [](Value reply) { return reply.set({"r", "r"}, Value()); });
    EXPECT_EQ(push(version + 4, R"([["motto", "half"], [7]])"), 1);
    wait(60);
    EXPECT_EQ(server().requests("clan.fetch").size(), 7);
    // The first half of the delta was well formed, yet it was not kept: a delta is applied as a
    // whole or not at all. The client is still at version + 3, so version + 4 remains the next in
    // order.
    EXPECT_EQ(clan->motto(), "newer");
    EXPECT_EQ(push(version + 4, R"([["motto", "whole"]])"), 0);
    EXPECT_EQ(clan->motto(), "whole");
}

TEST_F(TwoPlayers, lose_their_clan_after_ten_syncs_in_vain_and_find_it_again) {
    shareAClan();
    std::vector<std::string> heard;
    gs::ClanManager& manager = clans(ada());
    for (const auto& message : {gs::ClanManagerEvent::SYNC_START, gs::ClanManagerEvent::SYNC_FAIL,
                                gs::ClanManagerEvent::SYNC_SUCCESS})
        probe->on(manager, message, [&, name = message.name] { heard.emplace_back(name.text()); });
    const std::size_t before = server().requests("clan.user").size();
    // The replies are valid JSON but say nothing about the user, so each of the ten counts as a
    // failed attempt.
    server().trouble("clan.user", test::Garbled{R"({"s": true, "r": {}})"}, 10);
    manager.syncUser();
    // A second call during a sync does not begin another one: a single sync_start is heard, and
    // the requests stay at ten.
    manager.syncUser();
    std::vector<std::string> refused;
    manager.create(
        "", [](const auto&) {}, [&](const APIError& error) { refused.emplace_back(error.name); });
    // Checked without waiting, because the refusal during a sync is given at once and needs no
    // answer from the server.
    EXPECT_THAT(refused, ElementsAre("CurrentlySyncingError"));
    EXPECT_FALSE(manager.currentClan());
    ASSERT_TRUE(waitUntil([&] { return !manager.syncing(); }, 400));
    EXPECT_EQ(server().requests("clan.user").size(), before + 10);
    EXPECT_FALSE(manager.currentClan());

    // After the failed sync this call begins a new one. It finds the old clan, so the founding is
    // now refused for a different reason.
    manager.create(
        "Again", [](const auto&) { FAIL(); },
        [&](const APIError& error) { refused.emplace_back(error.name); });
    wait(2);
    EXPECT_THAT(refused, ElementsAre("CurrentlySyncingError", "AlreadyInClanError"));
    EXPECT_EQ(manager.currentClan()->players().size(), 2);
    EXPECT_THAT(heard, ElementsAre("sync_start", "sync_fail", "sync_start", "sync_success"));
}

// ---- chat ----

namespace {

struct Chats : TwoPlayers {
    static gs::ChatManager& chat(GS& player) { return of<gs::ChatManager>(player); }
    // Writes all that a player notices into one list: the text of messages, "#" with the number of
    // an error, and "bye" for a lost connection. Notices and gift requests are left out. The list
    // is held by reference and must outlive the listener.
    void listen(GS& player, std::vector<std::string>& heard) {
        probe->on(chat(player), gs::ChatEvent::RECEIVED, [&heard](const gs::ChatEvent& event) {
            for (const gs::ChatMessage& message : event.messages)
                if (message.tag == gs::ChatMessage::TEXT) heard.push_back(message.body);
        });
        probe->on(chat(player), gs::ChatEvent::ERROR, [&heard](const gs::ChatEvent& event) {
            heard.push_back("#" + std::to_string(event.errorCode));
        });
        probe->on(chat(player), gs::ChatEvent::DISCONNECTED, [&heard] { heard.emplace_back("bye"); });
    }
    void meet() {
        topic = shareAClan()->id();
        enter();
    }
    // The listeners come first, so that nothing from the first poll is missed. The last message
    // the client knows tells connect where it left off, which matters after a restart.
    void enter() {
        listen(ada(), adaHeard);
        listen(bo(), boHeard);
        for (GS* player : {&ada(), &bo()})
            EXPECT_TRUE(chat(*player).connect(topic, chat(*player).getLastMessage()));
        wait(1);
    }
    void say(GS& player, const char* text) {
        chat(player).send(chat(player).createMessage(gs::ChatMessage::TEXT, text));
        wait(1);
    }

    std::string topic;
    std::vector<std::string> adaHeard, boHeard;
};

}  // namespace

TEST_F(Chats, everybody_in_the_clan_hears_who_really_speaks) {
    meet();
    EXPECT_FALSE(chat(ada()).connect(topic));
    gs::ChatMessage message =
        chat(ada()).createMessage(gs::ChatMessage::TEXT, "Hello!", "tag", parseJson("[1]"));
    // Ada claims to be Bo. The server must replace the source with her real id and drop the name.
    message.source = message.name = "Bo";
    std::vector<gs::ChatMessage> heard;
    probe->on(chat(bo()), gs::ChatEvent::RECEIVED, [&](const gs::ChatEvent& event) {
        heard.insert(heard.end(), event.messages.begin(), event.messages.end());
    });
    chat(ada()).send(message);
    chat(ada()).requestGift("heart", "7");
    message.tag = gs::ChatMessage::CLAN_BAN;
    chat(ada()).send(message);
    wait(2);
    ASSERT_EQ(heard.size(), 2) << "notices come from the clan alone";
    EXPECT_EQ(heard[0].source, clans(ada()).userId());
    EXPECT_EQ(heard[0].name, "");
    EXPECT_EQ(heard[0].dest, "test." + topic);
    EXPECT_EQ(heard[1].item + heard[1].request, "heart7");
    EXPECT_EQ(chat(ada()).getLastMessage(), chat(bo()).getLastMessage());

    heard.clear();
    // Asks for the beginning of the history, where the notice of Bo's joining is the second entry.
    chat(bo()).getMessages(0, 2);
    wait(1);
    ASSERT_EQ(heard.size(), 2);
    EXPECT_EQ(heard[1].tag, int(gs::ChatMessage::CLAN_JOIN));
    EXPECT_EQ(heard[1].user, clans(bo()).userId());

    // A separate list, so that it holds just what the kick causes; boHeard has its own listener
    // from before.
    std::vector<std::string> left;
    listen(bo(), left);
    outcomeOf([&](auto... then) { clans(ada()).currentClan()->kick(clans(bo()).userId(), then...); });
    EXPECT_THAT(left, ElementsAre("bye", "#10"));
    EXPECT_FALSE(chat(bo()).isConnected());
}

TEST_F(Chats, nothing_said_is_lost_or_said_twice_whatever_happens_to_the_line) {
    meet();
    // The server takes the first message but its answer is lost, and it rejects the second. The
    // client has to send both again, and the first must still reach Bo once. The long wait covers
    // the repeated attempts.
    server().trouble("chat/send", test::AnswerLost{});
    say(ada(), "one");
    server().trouble("chat/send", test::Status{500});
    say(ada(), "two");
    wait(60);
    EXPECT_THAT(boHeard, ElementsAre("one", "two"));

    server().trouble("chat/poll", test::AnswerLost{}, 2);
    wait(10);
    say(ada(), "three");
    wait(200);
    EXPECT_EQ(boHeard.back(), "three");
    // In 80 seconds both players together may add 22 polls, about one every seven seconds for
    // each. A poll repeated after a lost answer must therefore replace the earlier one and not run
    // beside it.
    const std::size_t polls = server().requests("chat/poll").size();
    wait(80);
    EXPECT_LE(server().requests("chat/poll").size(), polls + 22) << "one poll at a time for each";

    // Bo gets no answer to this message before both clients restart with the server down. It has
    // to outlive the restart for Ada to hear it afterwards.
    server().trouble("chat/send", test::Silent{});
    say(bo(), "four");
    server().down();
    start();
    server().up();
    hearNews();
    adaHeard.clear();
    boHeard.clear();
    enter();
    wait(2);
    EXPECT_EQ(adaHeard.back(), "four");
}

TEST_F(Chats, end_with_their_session_and_send_no_secret_in_the_clear) {
    meet();
    // A poll answered with something other than JSON ends Ada's chat with an error, while Bo's
    // goes on until the server loses its data.
    server().trouble("chat/poll", test::Garbled{"<html>"});
    say(ada(), "x");
    wait(10);
    EXPECT_THAT(adaHeard, ElementsAre("x", "bye", "#5"));
    server().loseFile();
    hearNews();
    wait(30);
    EXPECT_THAT(boHeard, ElementsAre("x", "#2", "bye", "#9"));

    // The chat's address now uses plain http. connect reports an error and does not go ahead. The
    // list is cleared after listening because it still holds the earlier session.
    start(R"({"url": "http://elsewhere.example"})");
    listen(ada(), adaHeard);
    adaHeard.clear();
    chat(ada()).connect(topic);
    wait(1);
    EXPECT_THAT(adaHeard, ElementsAre("#4"));
}

TEST_F(Chats, is_left_by_a_player_who_becomes_somebody_else) {
    meet();
    // A new social id changes who Ada is, so her chat is closed. Bo's connection must not be
    // touched.
    ada().setSocialId("fb7");
    wait(3);
    EXPECT_THAT(adaHeard, ElementsAre("bye"));
    EXPECT_FALSE(chat(ada()).isConnected());
    EXPECT_TRUE(chat(bo()).isConnected());
}

// ---- gifts, trade and votes ----

TEST_F(TwoPlayers, ask_for_a_gift_give_it_and_take_it_once) {
    const std::string clan = shareAClan()->id();
    // Gift calls report through one callback with a flag, so outcomeOf does not fit them. A
    // refusal becomes "no". The callback has to come exactly once, and at(0) throws if it did not
    // come at all.
    const auto answerOf = [this](auto call) {
        std::vector<Value> heard;
        call([&](bool done, const Value& what) { heard.push_back(done ? what : Value("no")); });
        wait(1);
        EXPECT_EQ(heard.size(), 1);
        return heard.at(0);
    };
    const auto accept = [&](GS& player, const std::string& id) {
        return answerOf([&](auto then) { of<gs::Gifting>(player).accept(clan, id, then); });
    };
    const auto fulfill = [&](GS& player, const std::string& id) {
        return answerOf([&](auto then) {
            of<gs::Gifting>(player).fulfill(clan, id, [then](bool done) { then(done, "given"); });
        });
    };
    const auto ask = [&](const std::string& group) {
        return answerOf([&](auto then) {
                   of<gs::Gifting>(ada()).request(group, "heart", parseJson(R"({"amount": 1})"), then);
               })
            .toString();
    };
    const auto list = [&] {
        return answerOf([&](auto then) { of<gs::Gifting>(bo()).getItems(clan, then); });
    };

    // While a request is open, asking again returns its id; once the gift has been accepted, a new
    // request is made. The steps have an order: the asker can neither accept before somebody has
    // given nor give to herself, and the giver cannot accept.
    const std::string id = ask(clan);
    EXPECT_EQ(ask(clan), id) << "the same request once more";
    EXPECT_EQ(ask("another"), "no");
    EXPECT_EQ(accept(ada(), id), "no");
    EXPECT_EQ(fulfill(ada(), id), "no");
    EXPECT_EQ(fulfill(bo(), id), "given");
    EXPECT_EQ(accept(bo(), id), "no");
    const Value gift = accept(ada(), id);
    EXPECT_EQ(gift["p"]["amount"], 1);
    EXPECT_EQ(gift["by"], clans(bo()).userId());
    EXPECT_EQ(accept(ada(), id), gift) << "the answer may have been lost; its id is paid once";
    EXPECT_EQ(list(), Value::array({gift}));
    EXPECT_NE(ask(clan), id);

    server().down();
    // Without a server the calls still answer, with a refusal.
    EXPECT_EQ(list(), "no");
    EXPECT_EQ(accept(ada(), id), "no");
    EXPECT_THROW(of<gs::Gifting>(bo()).getItems(clan, {}), APIError);
}

TEST_F(TwoPlayers, trade_and_see_the_newest_values) {
    start();
    gs::Trading &hers = of<gs::Trading>(ada()), &his = of<gs::Trading>(bo());
    std::vector<Value> heard;
    // Successes leave a post count and failures their negated code, so one list can hold both.
    // Several requests are under way at once, which is why it is compared without regard to order.
    const auto good = [&](const Value& answer) { heard.push_back(answer["postCount"]); };
    const auto bad = [&](const APIError& error) {
        heard.push_back(error.code ? Value(-*error.code) : Value(error.what()));
    };
    EXPECT_THROW(hers.putItem("elevenchars", "shell", good, bad), std::invalid_argument);
    // Eleven characters were refused above and twelve are accepted here. The second id has ten
    // letters and a shell, which is one code point but two UTF-16 units, so it must not be counted
    // as eleven.
    for (const char* id : {"twelve-chars", "Muschelsch\xf0\x9f\x90\x9a"}) {
        hers.putItem(id, "shell", good, bad);
        wait(1);
    }
    EXPECT_EQ(hers.postCount(), 2);
    hers.claimPrize(good, bad);
    his.getItems({clans(ada()).userId()});
    his.getItems({clans(ada()).userId()}, good);
    wait(1);
    EXPECT_EQ(his.friendItems().size(), 2);
    his.claimItem("twelve-chars", good, bad);
    wait(1);
    his.claimItem("twelve-chars", good, bad);
    his.cancelItem("twelve-chars", good, bad);
    hers.claimPrize(good, bad);
    wait(1);
    // Claiming the same item twice uses up one of the daily claims, not two.
    EXPECT_EQ(his.claimableItems(), his.maxDailyClaims() - 1);
    EXPECT_GT(hers.lastClaimedPrizeDate(), 0);
    server().down();
    hers.getPostCount(good, bad);
    wait(1);
    EXPECT_THAT(heard.back().text(), HasSubstr("Request failed: {"));
    // This failure has no code and left its text in the list, so it is taken out before the
    // numbers are compared.
    heard.pop_back();
    EXPECT_THAT(heard, testing::UnorderedElementsAre(1, 2, -7, 0, 0, 0, -2, 2));
}

TEST_F(TwoPlayers, have_a_vote_each_on_a_story) {
    start();
    std::vector<Value> heard;
    const auto voted = [&] { heard.push_back(true); };
    const auto failed = [&](const Value& message) { heard.push_back(message); };
    const auto vote = [&](GS& player, const char* type) {
        of<gs::Rating>(player).vote({"pier", type}, voted, failed);
        wait(1);
    };
    // A later vote on the same story replaces the earlier one: Ada's sad is gone, and funny has 2
    // together with Bo's vote. A story without votes comes back as an empty object.
    vote(ada(), "sad");
    vote(ada(), "funny");
    vote(bo(), "funny");
    gs::Rating& ratings = of<gs::Rating>(bo());
    ratings.getVotes(
        {"pier", "none"}, [&](const Value& stories) { heard.push_back(stories); }, failed);
    wait(1);
    // The reply claims success but lacks the expected content, so the failure callback is called,
    // here with a null message.
    server().trouble("rating.vote", test::Garbled{R"({"s": true, "r": {}})"});
    vote(bo(), "sad");
    EXPECT_THAT(heard,
                ElementsAre(true, true, true, parseJson(R"({"pier": {"funny": 2}, "none": {}})"), nullptr));
    EXPECT_THAT([&] { ratings.getVotes({}, {}, {}); }, testing::ThrowsMessage<APIError>("storyIds is empty"));
    EXPECT_THROW(gs::RatingVote("pier", ""), APIError);
}
