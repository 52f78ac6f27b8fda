#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

namespace {

constexpr double HOUR = 3600, DAY = 24 * HOUR;

std::string readFile(const std::filesystem::path& path) {
    return (std::ostringstream() << std::ifstream(path).rdbuf()).str();
}

// Some levels lend the player their boosters. Nobody needs those as a gift.
bool lendsItsOwn(const Value& level) {
    return std::ranges::any_of(level["data"].elements(),
                               [](const Value& record) { return record["type"] == "unlimited_booster"; });
}

struct Inbox : testing::Test {
    Inbox() {
        ada.post("dsu", parseJson(R"({"s": "fb1", "u": {}})"));
        bo.post("dsu", parseJson(R"({"s": "fb2", "u": {}})"));
    }

    static Value send(const test::TestServer::Player& sender, const char* type, const char* targets) {
        return sender.call("_sm",
                           Value::object({{"from", "fb9"},
                                          {"target", parseJson(targets)},
                                          {"type", type},
                                          {"subject", "hello"},
                                          {"params", parseJson(R"({"type": "coins", "amount": 500})")}}));
    }
    // Returns a text such as "life from 1" for each message.
    static std::vector<std::string> read(const test::TestServer::Player& player, bool clears = true) {
        const Value answer = player.call("_rm", Value::object({{"clear", clears}, {"max", 1000}}));
        std::vector<std::string> texts;
        for (const Value& message : answer["messages"].elements())
            texts.push_back(message["data"]["type"].toString(message["type"].text()) + " from " +
                            message["fromId"].toString());
        return texts;
    }

    test::Ground ground;
    test::TestServer& server = ground.server();
    test::TestServer::Player ada = server.player("ada"), bo = server.player("bo");
};

}  // namespace

TEST_F(Inbox, takes_hearts_and_wishes_from_whoever_really_sends_them) {
    send(ada, "life", R"(["2", "nobody", "1"])");
    send(ada, "life", R"(["2"])");  // the request is repeated
    send(bo, "request_life", R"(["1"])");
    EXPECT_THAT(read(ada), ElementsAre("request_life from 2"));
    EXPECT_THAT(read(bo), ElementsAre("life from 1"));

    for (const char* type : {"coins", "adminGift", "autoaccept_set_coins", ""})
        EXPECT_TRUE(send(ada, type, R"(["2"])").has("error")) << type;
    EXPECT_THAT(read(bo), IsEmpty());
    ground.wait(DAY);
    send(ada, "life", R"(["2"])");
    EXPECT_THAT(read(bo), ElementsAre("life from 1"));
}

TEST_F(Inbox, keeps_a_message_until_its_own_player_deletes_it) {
    send(ada, "life", R"(["2"])");
    const Value listed = bo.call("_rm", Value::object({{"max", 1000}}))["messages"];
    ASSERT_EQ(listed.size(), 1);
    const Value ids = Value::object({{"ids", Value::array({listed[0]["id"]})}});
    ada.call("_dm", ids);
    EXPECT_THAT(read(bo, false), ElementsAre("life from 1"));
    bo.call("_dm", ids);
    EXPECT_THAT(read(bo, false), IsEmpty());
}

TEST_F(Inbox, lists_no_more_than_can_be_deleted_at_once_and_loses_no_gift_to_a_crowd) {
    constexpr int GIFTS = 60;
    for (int gift = 0; gift < GIFTS; ++gift) server.command("gift fb1 coins 5");
    for (int sender = 0; sender < 120; ++sender) {
        const test::TestServer::Player friendly = server.player("friend" + std::to_string(sender));
        send(friendly, "life", R"(["1"])");
    }
    const std::vector<std::string> texts = read(ada, false);
    EXPECT_EQ(texts.size(), 100);
    EXPECT_EQ(std::ranges::count(texts, "adminGift from admin"), GIFTS);
}

TEST_F(Inbox, that_is_never_emptied_still_takes_what_friends_send) {
    Value neighbours = Value::array(), ids = Value::array();
    for (int id = 701; id <= 800; ++id) {
        ids.add(std::to_string(id));
        neighbours.add(Value::object({{"id", std::to_string(id)}}));
    }
    server.content("townsfolk", rt::toJson(Value::object({{"friends", neighbours}})));
    send(ada, "life", rt::toJson(ids).c_str());  // each neighbour sends a heart back
    ground.wait(HOUR);
    const auto fromNeighbours = [this] {
        return std::ranges::count_if(read(ada, false),
                                     [](const auto& text) { return text.starts_with("life from 7"); });
    };
    EXPECT_EQ(fromNeighbours(), 50);

    for (int sender = 0; sender < 60; ++sender)
        send(server.player("friend" + std::to_string(sender)), "life", R"(["1"])");
    send(bo, "request_life", R"(["1"])");
    EXPECT_EQ(fromNeighbours(), 50);
    EXPECT_EQ(read(ada, false).back(), "request_life from 2");
}

TEST_F(Inbox, can_be_looked_into_with_what_its_player_sent) {
    server.content("townsfolk", R"({"friends": [{"id": "70001", "name": "Pimble"}]})");
    send(ada, "life", R"(["2", "70001"])");
    server.command("gift fb2 coins 50");
    const auto letters = [this](const char* player) {
        std::vector<std::string> texts;
        for (const Value rows = parseJson(server.command(std::string("letters ") + player));
             const auto& [key, row] : rows.members())
            texts.push_back(key.substr(0, key.find('/')) + " " + row["type"].toString() + " " +
                            row["from"].toString(row["to"].text()));
        return texts;
    };
    const auto fromAPlayer = testing::StartsWith("waits life alias"),
               toAPlayer = testing::StartsWith("sent life alias");
    EXPECT_THAT(letters("fb2"), ElementsAre(fromAPlayer, "waits adminGift admin"));
    EXPECT_THAT(letters("fb1"), ElementsAre("waits life Pimble", toAPlayer, "sent life Pimble"));
    EXPECT_THROW(server.command("letters nobody"), std::invalid_argument);
}

TEST_F(Inbox, gets_gifts_from_the_command_line_which_checks_them) {
    server.command("gift fb1 coins 50");
    server.command("gift fb1 pregame_booster 2 rainbow");
    const Value gifts = ada.call("_rm", Value::object({{"max", 1000}}))["messages"];
    ASSERT_EQ(gifts.size(), 2);
    EXPECT_EQ(gifts[0]["fromId"], "admin");
    EXPECT_EQ(gifts[0]["data"], parseJson(R"({"subType": "coins", "quantity": 50, "isFree": true})"));
    EXPECT_EQ(gifts[1]["data"]["booster_name"], "rainbow");
    for (const char* words :
         {"gift", "gift nobody coins 5", "gift fb1 pearls 5", "gift fb1 coins -5", "gift fb1 coins many",
          "gift fb1 booster 2", "gift fb1 coins 5 rainbow", "gift fb1 booster 2 rainbow",
          "gift fb1 booster 2 mallet", "gift fb1 unlimited_booster 60000 row_breaker"})
        EXPECT_THROW(server.command(words), std::invalid_argument) << words;
}

TEST_F(Inbox, gets_the_boosters_that_the_game_can_use) {
    std::map<std::string, std::set<std::string>> offered, given;
    for (const auto& file : std::filesystem::directory_iterator("content/levels")) {
        if (file.path().extension() != ".json") continue;
        const Value levels = parseJson(readFile(file.path()));
        for (const auto& [id, level] : levels.members())
            for (const auto& [list, kind] :
                 {std::pair{"boosters", "booster"}, {"pregame_boosters", "pregame_booster"}})
                for (const Value& name : level[list].elements())
                    if (list != std::string_view("boosters") || !lendsItsOwn(level))
                        offered[kind].insert(name.toString());
    }
    const Value config = parseJson(readFile("content/config/UnlimitedBoostersConfig.json"));
    for (const auto& [id, booster] : config["unlimited_boosters"]["type"].members())
        offered["unlimited_booster"].insert(booster["name"].toString());

    for (const auto& [kind, names] : offered) {
        try {
            server.command("gift fb1 " + kind + " 1 none");
        } catch (const std::invalid_argument& refusal) {
            const std::string_view text = refusal.what();
            for (const std::string_view name : rt::StringUtil::split(text.substr(text.find(':') + 2), ' '))
                given[kind].emplace(name);
        }
    }
    EXPECT_EQ(given, offered);
}

TEST_F(Inbox, hears_from_the_townsfolk_daily_and_soon_after_a_heart) {
    server.content("townsfolk", R"({"friends": [{"id": "71"}, {"id": "72"}, {"id": "73"}, {"id": "74"}]})");
    const std::vector<std::string> today = read(ada);
    EXPECT_EQ(today.size(), 3) << "two hearts and a wish";
    EXPECT_THAT(read(ada), IsEmpty());

    send(ada, "life", R"(["71", "74"])");
    EXPECT_THAT(read(ada), IsEmpty());
    ground.wait(HOUR);
    EXPECT_THAT(read(ada), testing::UnorderedElementsAre("life from 71", "life from 74"));

    ground.wait(DAY);
    const std::vector<std::string> tomorrow = read(ada);
    EXPECT_EQ(tomorrow.size(), 3);
    EXPECT_NE(tomorrow, today);
    EXPECT_THAT(read(server.player("who has no friends")), IsEmpty());
}
