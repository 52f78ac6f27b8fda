#include "data/formats/Json.h"
#include "features/social/pictures/SocialMugshotFetcher.h"
#include "features/social/pictures/SocialUtil.h"
#include "runtime/paint/Bitmap.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/SignIn.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

constexpr const char *MAP_DATA = "GetFriendsMapDataOp", *LEVEL_DATA = "GetFriendsLevelDataOp";

// Signed in. The server reports two friends and a stranger; only the first friend has scores.
struct WithFriends : testing::Test {
    WithFriends() {
        game.server().lie(MAP_DATA, [](Value reply) {
            return reply.set({"r", "r", "f"}, parseJson(R"([
                {"i": "70002", "s": {"11": 5000, "12": 200}, "l": "12", "vip": true},
                {"i": "70003", "s": {}, "l": "11", "vip": false}, {"i": "stranger", "s": {}, "l": "13"}])"));
        });
        game.toHub(12);
        test::signIn(game);
    }
    static Friends& friends() { return SocialDataManager::instance().friends(); }
    static std::string described(const Friends::List& list) {
        std::string text;
        for (const Friend& one : list) text += one.name + " " + std::to_string(one.level) + " ";
        return text;
    }

    test::Game game;
};

TEST_F(WithFriends, they_are_found_where_they_stand) {
    const auto from = [](int first, int last) {
        std::string found = "no answer";
        friends().getFriendsInLevelRange(first, last,
                                         [&](const Friends::List& list) { found = described(list); });
        return found;
    };
    EXPECT_EQ(from(1, 12), "Pellum 11 Zelvin 12 ");
    EXPECT_EQ(from(12, 12), "Zelvin 12 ");
    EXPECT_EQ(from(13, 13), "Facebook User 13 ");
    EXPECT_EQ(from(14, 900), "");
    EXPECT_TRUE(friends().getFriend("70002").vip);

    const auto passedBy = [](int level) {
        std::optional<Friend> passed;
        friends().getFriendsWithPreviousLevel(level, [&](const std::optional<Friend>& one) { passed = one; });
        return passed ? passed->name : "";
    };
    EXPECT_EQ(passedBy(13), "Zelvin");
    EXPECT_EQ(passedBy(14), "") << "a stranger";
    EXPECT_EQ(passedBy(1), "");
}

TEST_F(WithFriends, their_scores_are_asked_for_once_a_level) {
    std::map<int, std::vector<std::string>> heard;
    const auto ask = [&](int level) {
        friends().getFriendsScoresByLevel(level, [&heard, level](const std::vector<FriendScore>& scores) {
            for (const FriendScore& one : scores)
                heard[level].push_back(one.name + std::to_string(one.score));
        });
    };
    ask(12);
    EXPECT_THAT(heard[12], ElementsAre("Zelvin200"));
    EXPECT_THAT(game.server().requests(LEVEL_DATA), IsEmpty());

    game.server().lie(LEVEL_DATA, [](Value reply) {
        const int score = reply["r"]["r"]["friends"].size() > 0 ? 1 : 0;
        return reply.set({"r", "r", "friends"},
                         Value::array({Value::object({{"id", "70003"}, {"score", 70 + score}})}));
    });
    ask(5);
    ask(6);
    game.wait(1);
    ask(5);
    EXPECT_THAT(heard[5], ElementsAre("Pellum70", "Pellum70"));
    EXPECT_THAT(heard[6], ElementsAre("Pellum70"));
    EXPECT_THAT(game.server().requests(LEVEL_DATA), SizeIs(2));

    game.server().trouble(LEVEL_DATA, test::Status{500}, 9);
    ask(7);
    game.wait(20);
    EXPECT_THAT(heard[7], IsEmpty());
}

TEST_F(WithFriends, a_refresh_that_waits_fetches_all_that_was_asked_for_meanwhile) {
    const auto profilesFetched = [this] {
        return std::ranges::count_if(game.phone().calls("graph"),
                                     [](const Value& call) { return call[0] == "me"; });
    };
    const auto before = profilesFetched();
    SocialDataManager& social = SocialDataManager::instance();
    for (const bool me : {false, true, false}) social.refresh({.me = me});
    game.wait(1);
    EXPECT_EQ(profilesFetched(), before + 1);
}

// ---- faces ----

struct Faces : testing::Test {
    Faces() { game.toTitle(); }
    int arrivedFrom(const std::string& url) {
        int arrived = 0;
        SocialMugshotFetcher::instance().fetchMugshot(
            url, [&](const rt::Texture& face) { arrived += bool(face); });
        game.wait(1);
        return arrived;
    }
    std::size_t asked(const std::string& path) { return game.server().requests(path).size(); }

    test::Game game;
};

TEST_F(Faces, are_loaded_once_and_a_missing_one_is_asked_for_again) {
    const std::string url = SocialUtil::photoUrl("70001"), path = "graph/70001/picture";
    EXPECT_EQ(url, SocialUtil::photoUrl("70001", SocialUtil::LARGE));
    game.server().trouble(path, test::Status{404});
    EXPECT_EQ(arrivedFrom(url), 0);
    EXPECT_EQ(asked(path), 1u);

    std::string order;
    for (const char* who : {"a", "b"})
        SocialMugshotFetcher::instance().fetchMugshot(url,
                                                      [&order, who](const rt::Texture&) { order += who; });
    game.wait(1);
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(arrivedFrom(url), 1);
    EXPECT_EQ(asked(path), 2u);
}

TEST_F(Faces, that_are_no_pictures_or_too_large_never_arrive) {
    const std::string url = SocialUtil::photoUrl("70001"), path = "graph/70001/picture";
    const std::string good = rt::Bitmap(64, 64).toPng();
    for (const std::string& bytes : {std::string("<html>"), good.substr(0, good.size() / 2), std::string(),
                                     rt::Bitmap(600, 20).toPng()}) {
        game.server().trouble(path, test::Garbled{bytes});
        EXPECT_EQ(arrivedFrom(url), 0) << bytes.size();
    }
    for (const char* address : {"", "file:///etc/hostname", "ftp://hollowmere.example/graph/70001/picture"})
        EXPECT_EQ(arrivedFrom(address), 0);
    EXPECT_EQ(arrivedFrom(url), 1);
}

}  // namespace
