// The shipped contests against the real server, on the days of its calendar.
#include "features/events/contests/Contests.h"
#include "features/events/EventClock.h"

#include "SampleEvents.h"
#include "board/session/Board.h"
#include "board/session/MatchManager.h"
#include "data/formats/Json.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/BattleRoyalRoundsFlowManager.h"
#include "features/events/contests/CollectorFlowManager.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/Services.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;
using namespace test;

namespace {

struct Groups : testing::Test {
    Services services;
};

TEST_F(Groups, a_league_round_sends_home_as_many_as_its_rule_for_a_group_of_that_size_says) {
    rt::Value entry = rt::parseJson(R"({"pvp": {"minAmountOfPlayers": 30}, "roundsModule": {"rounds": []}})");
    for (const auto& [type, amount] :
         {std::pair{"percentage", 0.2}, {"fixed", 10.5}, {"leaveAlive", 10}, {"leaveAlive", 1}})
        entry.set({"roundsModule", "rounds"},
                  rt::Value(entry["roundsModule"]["rounds"])
                      .add(rt::Value::object({{"duration", HOUR}})
                               .set({"disqualifyDef", "disqualifyType"}, type)
                               .set({"disqualifyDef", "disqualifyAmount"}, amount)
                               .set({"disqualifyLessDef", "disqualifyType"}, "fixed")
                               .set({"disqualifyLessDef", "disqualifyAmount"}, 1)));
    const std::tuple<int, int, int, int> cases[] = {
        {50, 0, 50, 40}, {50, 1, 40, 30}, {50, 2, 30, 10}, {50, 3, 10, 1}, {30, 2, 28, 27}};
    for (const auto& [players, round, safeBefore, safeAfter] : cases) {
        const double start = EventClock::now() - double(round * HOUR);
        const EventDef league =
            EventDef::from(rt::Value(entry).set("startTime", start).set("endTime", start + 4 * HOUR));
        GSGroupData group;
        for (int rank = 0; rank < players; ++rank) group.users.push_back({.rank = rank});
        BattleRoyalRoundsFlowManager::markUsers(league, group);
        const auto safeFrom = [&group](bool GSUserInfo::*mark) {
            return std::ranges::count(group.users, false, mark);
        };
        EXPECT_EQ(safeFrom(&GSUserInfo::weekendLeagueDisqualified), safeBefore) << players << ' ' << round;
        EXPECT_EQ(safeFrom(&GSUserInfo::weekendLeagueInDangerZone), safeAfter) << players << ' ' << round;
    }
}

TEST_F(Groups, a_tie_is_the_players_and_all_sides_agree_on_the_order_of_the_teams) {
    EventTvtModule teams;
    teams.groupId = "g2";
    teams.opponentsIds = {"g3", "g1"};
    teams.users = {{.currentVal = 9, .initialVal = 4}};
    teams.opponents["g3"] = {{.currentVal = 5}};
    teams.opponents["g1"] = {{.currentVal = 2}, {.currentVal = 2}};
    EXPECT_TRUE(teams.isWinning());
    teams.opponents["g1"].push_back({.currentVal = 2});
    EXPECT_EQ(teams.getWinningGroupId(), "g1");
    for (const auto& [id, index] : {std::pair{"g1", 0}, {"g2", 1}, {"g3", 2}, {"g4", -1}})
        EXPECT_EQ(teams.getGroupIndex(id), index) << id;
}

TEST_F(Groups, equals_stand_as_the_server_has_them_also_from_the_devices_own_copy) {
    const rt::Value users = rt::parseJson(
        R"({"c": {"currentVal": 9}, "me": {"currentVal": 9}, "a": {"currentVal": 9}, "b": {"currentVal": 12}})");
    const auto idsOf = [](const GSUsers& users) {
        std::string ids;
        for (const GSUserInfo& user : users) ids += user.id + " ";
        return ids;
    };
    const GSGroupData group = GSGroupData::from(rt::Value::object({{"users", users}}), "pie");
    EXPECT_EQ(idsOf(group.users), "b c me a ");
    const rt::Value copy = rt::parseJson(rt::toJson(group.toJSONObject()));
    EXPECT_EQ(idsOf(GSGroupData::from(copy, "pie").users), "b c me a ");

    EventFakePvpDef harvest;
    harvest.groupSize = 4;
    const EventDef event = EventDef::from(rt::parseJson(R"({"id": "harvest"})"));
    UserEventProgressVO::edit("harvest", [](auto& progress) { progress.pvpScore = 9; });
    for (int look = 0; look < 2; ++look)
        EXPECT_EQ(idsOf(harvest.processUsers(event, users, "me")), "b c me a ") << look;
}

TEST_F(Groups, other_players_names_are_one_short_line_and_their_pictures_come_safely) {
    const auto shown = [](const char* name, const char* image) {
        return GSUserDisplay::from(rt::Value::object({{"name", name}, {"image", image}}));
    };
    EXPECT_EQ(shown("Ürsel\nvon und zu der Höhe", "https://a/b.png").name, "Ürsel von und zu der");
    constexpr const char* OURS = "https://hollowmere.example/vantor/avatar/3.png";
    EXPECT_EQ(shown("", OURS).imageUrl, OURS);
    for (const char* foreign : {"https://a/b.png", "https://hollowmere.example.a/b.png",
                                "https://hollowmere.example@a/b.png", "http://hollowmere.example/b.png"})
        EXPECT_EQ(shown("", foreign).imageUrl, "") << foreign;
}

struct ShippedContests : testing::Test {
    static constexpr int LEVEL = 102;

    // A contest is listed at the first arrival, has its group at the second, and runs from then on.
    void begin(int day, const char* theme) {
        GroundOptions ground = onDay(day);
        ground.storageFolder = storageFolder;
        game.emplace(GameOptions{.ground = ground, .launch = {.language = language}, .documents = documents});
        game->toHub(level);
        game->wait(3);
        for (const EventDef& listed : Singleton::eventManager().getConfiguredEvents())
            if (listed.id.starts_with(theme) && listed.startTime <= EventClock::now() &&
                EventClock::now() < listed.endTime)
                id = listed.id;
        comeBackAfter(0);
    }
    void comeBackAfter(rt::Milliseconds away) {
        game->wait(3);
        game->runtime().time().advance(double(away) / 1000);
        game->restart();
        game->toHub(level);
        game->wait(3);
    }
    void setTheClockOfTheOpenGame(rt::Milliseconds by) {
        rt::TimeSource& time = game->runtime().time();
        const rt::Milliseconds running = time.sinceStart();
        game->runtime().enterBackground();
        time = rt::TimeSource(time.now() - running + by);
        time.advance(double(running) / 1000);
        game->runtime().enterForeground();
        game->wait(10);
    }
    const EventDef& event() {
        const EventDef* event = Singleton::eventManager().getConfiguredEvent(id);
        if (!event) throw std::runtime_error("the contest is not listed");
        return *event;
    }
    void score(double points) {
        UserEventProgressVO::edit(id, [&](auto& progress) {
            progress.setScoreForEvent(event().type, points);
            progress.pvpScore = progress.currentProgress = event().tvt ? 0 : points;
        });
        event().leaderboard ? Contests::instance().updateUser(event())
                            : Contests::instance().updateScore(event());
        game->wait(3);
    }
    // Closes all other popups until the wanted one opens.
    bool comes(std::string_view wanted) {
        for (int step = 0; step < 40 && !game->shows(wanted); ++step) {
            BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
            if (popup && popup->name() != wanted) popup->closePopUp();
            game->wait(0.5);
        }
        return game->shows(wanted);
    }
    void winALevel() {
        comes("nothing");
        game->enterFromTheHub();
        game->winAndSee();
        game->press("PostGameRevampPopup/buttonMap");
    }
    // The first win opens the introduction instead of the leaderboard, so this wins twice.
    void winOnTheWayToTheLeaderboard() {
        winALevel();
        ASSERT_TRUE(comes("EventIntroPopup"));
        winALevel();
        ASSERT_TRUE(comes("PvpLeaderboardPopup"));
    }
    void tapBadge(std::string_view badge) {
        comes("nothing");
        game->press(badge);
    }
    void forgetTheGroups() {
        TestServer::Snapshot left = game->server().snapshot();
        const auto lost =
            std::erase_if(left, [](auto& row) { return row[0] == "seats" || row[0] == "groups"; });
        ASSERT_GT(lost, 0);
        game->server().restore(left);
    }
    // The coins that the player gets at a contest's end, however often its popup opens.
    int coinsOfTheEndingAfter(rt::Milliseconds away) {
        const int before = Player::coins();
        comeBackAfter(away);
        for (int arrival = 0; arrival < 3; ++arrival) {
            if (comes("EventEndRewardsPopup")) game->press("EventEndRewardsPopup/claimButton");
            comeBackAfter(0);
        }
        return Player::coins() - before;
    }
    void TearDown() override {
        EXPECT_THAT(game->complaints(),
                    testing::Not(testing::Contains(testing::ContainsRegex("texture|ayout|text "))));
    }

    const TempFolder folder;
    std::string storageFolder;  // if empty, a new folder
    std::string language = "en-US";
    std::map<std::string, rt::Value> documents;
    std::optional<Player> game;
    std::string id;
    int level = LEVEL;
};

TEST_F(ShippedContests, a_win_lifts_the_players_row_and_the_end_pays_once_although_answers_get_lost) {
    begin(6, "pie");
    ASSERT_TRUE(Singleton::eventManager().isActive(id));
    ASSERT_EQ(event().pvp->users.size(), 25);

    score(event().pvp->users[20].score());
    const int rankBefore = event().pvp->user->rank;

    ASSERT_NO_FATAL_FAILURE(winOnTheWayToTheLeaderboard());
    EXPECT_LT(event().pvp->user->rank, rankBefore);
    EXPECT_TRUE(game->showsText("You") && game->showsText("townsfolk"));
    game->press("prizesButton");
    EXPECT_TRUE(game->waitToSee("PVPCheckRewardsPopup", 3));
    game->press("PVPCheckRewardsPopup/okButton");
    game->press("PvpLeaderboardPopup/helpButton");
    EXPECT_TRUE(game->waitToSee("EventLeaderBoardHelpPopupV2", 3) && game->showsText("4-10"));

    score(500);
    const int coins = Player::coins();
    for (int i = 0; i < 2; ++i) Singleton::eventRewardManager().settle(event());
    EXPECT_EQ(Player::coins(), coins + 10 + 10);
    game->server().trouble("pvp.claimReward", AnswerLost{});
    game->server().trouble("pvp.ackReward", AnswerLost{});
    EXPECT_EQ(coinsOfTheEndingAfter(2 * DAY), 100);
}

TEST_F(ShippedContests, townsfolk_are_written_in_the_players_letters_and_another_player_as_he_calls_himself) {
    language = "ja-JP";
    begin(6, "pie");
    const TestServer::Player other = game->server().player("b");
    other.call("id.name", rt::Value::object({{"n", "Clover"}}));
    other.call("pvp.updateScore", rt::Value::object({{"eventId", id}, {"clientScore", 5}}));
    ASSERT_NO_FATAL_FAILURE(winOnTheWayToTheLeaderboard());
    std::vector<std::string> latin = game->texts();
    std::erase_if(latin, [](const std::string& text) { return !std::isalpha(std::uint8_t(text[0])); });
    EXPECT_THAT(latin, testing::ElementsAre("Clover"));
}

TEST_F(ShippedContests, a_result_that_comes_in_while_home_shows_its_popups_is_told_in_the_same_visit) {
    const std::tuple<int, const char*, Trouble> cases[] = {{6, "pie", Status{503}},
                                                           {4, "harvest", Late{9000}}};
    for (const auto& [day, theme, trouble] : cases) {
        begin(day, theme);
        score(500);
        game->server().trouble("pvp.claimReward", trouble);
        comeBackAfter(3 * DAY);
        EXPECT_TRUE(comes("EventEndRewardsPopup")) << theme;
    }
}

TEST_F(ShippedContests, tell_of_their_prize_also_where_the_popup_of_their_end_is_switched_off) {
    documents["FeaturesConfig"] = rt::Value::object({{"eventsRewardPopup", false}});
    begin(6, "pie");
    score(500);
    comeBackAfter(0);
    comes("nothing");  // closes the popups with the milestones
    const int coins = Player::coins();
    comeBackAfter(2 * DAY);
    EXPECT_TRUE(comes("FakeClaimPopup"));
    EXPECT_EQ(Player::coins(), coins + 100);
}

TEST_F(ShippedContests, a_score_from_offline_arrives_later_and_a_second_player_sees_it) {
    begin(6, "pie");
    game->server().down();
    score(31);
    comeBackAfter(HOUR);
    EXPECT_TRUE(Singleton::eventManager().isActive(id));
    game->server().up();
    comeBackAfter(HOUR);

    const rt::Value theirs =
        game->server().player("b").call("pvp.getGroup", rt::Value::object({{"eventId", id}}))["group"];
    const GSGroupData group = GSGroupData::from(theirs, id);
    EXPECT_EQ(group.id, event().pvp->groupId);
    EXPECT_EQ(group.users.size(), 25);
    EXPECT_EQ(GSUtils::getScoreFromUsers(group.users, GSUtils::Who::Players), 31);
    EXPECT_FALSE(theirs["users"].has(Singleton::gs().clientId()));

    game->server().down();
    score(90);
    game->runtime().time().advance(2 * DAY / 1000);
    game->server().up();
    // At first the server's own clock says that it is too early.
    game->server().lie("pvp.claimReward", [isEarly = true](rt::Value reply) mutable {
        return std::exchange(isEarly, false) ? reply.set({"r", "r"}, rt::Value::object({{"error", 1}}))
                                             : reply;
    });
    game->restart();
    game->toHub(level);
    game->wait(9);
    EXPECT_TRUE(event().pvp->finalRewards);
    EXPECT_EQ(event().pvp->user->score(), 90);
    score(500);
    Contests::instance().claimReward(event());
    game->wait(3);
    EXPECT_EQ(event().pvp->user->score(), 90) << "the prize was fixed";
}

// True if the text contains eight digits of the secret in a row, which cannot be chance.
bool tellsOf(const std::string& secret, const std::string& text) {
    for (std::size_t at = 0; at + 8 <= secret.size(); ++at)
        if (text.find(secret.substr(at, 8)) != text.npos) return true;
    return false;
}

TEST_F(ShippedContests, a_rival_is_shown_no_secret_and_leads_no_game_to_another_server) {
    begin(6, "pie");
    score(20);
    const auto rival = game->server().player("bo", "his key");
    rival.call("id.setDisplay", rt::parseJson(R"({"n": "Bo", "i": "https://spy.example/me.png", "d": {}})"));
    const rt::Value score = rt::Value::object({{"eventId", id}, {"clientScore", 21}});
    const rt::Value group = rival.call("pvp.updateScore", score)["group"];
    const auto own = std::ranges::find_if(group["users"].members(), [](const rt::Value::Member& user) {
        return user.value["display"]["name"].text().starts_with("vantor");
    });
    ASSERT_NE(own, group["users"].members().end()) << rt::toJson(group);
    EXPECT_EQ("alias" + own->value["display"]["name"].toString().substr(6), own->key);
    ASSERT_EQ(Singleton::gs().clientId().size(), 32u);
    for (const std::string& secret :
         {Singleton::gs().clientId(), game->runtime().storage().read("device.key").value()})
        EXPECT_FALSE(tellsOf(secret, rt::toJson(group)));

    comeBackAfter(0);
    int callsToTheSpy = 0;
    game->runtime().get<rt::Http>().route("https://spy.example/", [&](const rt::HttpRequest&) {
        ++callsToTheSpy;
        return [] { return rt::HttpResponse{.status = 404}; };
    });
    ASSERT_NO_FATAL_FAILURE(winOnTheWayToTheLeaderboard());
    game->wait(2);
    EXPECT_TRUE(game->showsText("Bo") && !game->showsText("not with real people"));
    EXPECT_EQ(callsToTheSpy, 0);
}

TEST_F(ShippedContests, a_player_keeps_his_seat_when_his_game_gets_another_client_id) {
    storageFolder = folder.path();
    // A folder blocks the name of the key's file, so no key is saved, as in early versions of the game.
    std::filesystem::create_directories(folder / "device.key/in the way");
    begin(6, "pie");
    const int coins = Player::coins();
    score(500);
    const std::string early = Singleton::gs().clientId(), group = event().pvp->groupId;
    std::filesystem::remove_all(folder / "device.key");
    comeBackAfter(HOUR);
    ASSERT_NE(Singleton::gs().clientId(), early);
    EXPECT_EQ(event().pvp->groupId, group);
    EXPECT_EQ(event().pvp->users.size(), 25u);
    EXPECT_EQ(std::ranges::count_if(event().pvp->users, &GSUserInfo::isMe), 1);
    EXPECT_EQ(event().pvp->user->score(), 500);
    coinsOfTheEndingAfter(2 * DAY);
    EXPECT_EQ(Player::coins(), coins + 10 + 10 + 100);
}

// A calendar that lists only the Pie Contest.
std::string pieContest(int firstDay, int lastDay, int coinsForTheFirst = 100) {
    return "{\"events\": [{\"days\": [" + std::to_string(firstDay) + ", " + std::to_string(lastDay) +
           R"(], "theme": "pie", "type": "PVP", "by": "versus", "contest": {"size": 25, "par": 55},
              "entry": {"pvp": {}, "finalRewards": [{"from": 1, "rewards": [{"name": "coins", "amount": 10}]},
                                                    {"to": 1, "rewards": [{"name": "coins", "amount": )" +
           std::to_string(coinsForTheFirst) + "}]}]}}]}";
}

TEST_F(ShippedContests, what_was_announced_holds_although_its_row_of_the_calendar_changes) {
    const struct {
        std::string calendar;
        rt::Milliseconds afterTheWin, away;
    } cases[] = {{pieContest(7, 8), 0, 2 * DAY},
                 {pieContest(7, 8), 2 * DAY, 43 * DAY},
                 {pieContest(6, 7, 1), 2 * DAY, 0}};
    for (const auto& [calendar, afterTheWin, away] : cases) {
        begin(6, "pie");
        score(500);
        const int coins = Player::coins();
        game->kill();
        game->runtime().time().advance(double(afterTheWin) / 1000);
        game->server().content("calendar", calendar);
        if (afterTheWin == 0) {
            comeBackAfter(DAY);
            comeBackAfter(0);
            EXPECT_TRUE(Singleton::eventManager().isActive(id));
            EXPECT_EQ(Singleton::eventManager().getActiveEvents({.filterTypes = {{"PVP"}}}).size(), 1u);
        }
        coinsOfTheEndingAfter(away);
        EXPECT_EQ(Player::coins(), coins + 10 + 10 + 100) << calendar << afterTheWin;
    }
}

// The shipped calendar, with two more days for the contest of this theme.
std::string prolonged(Game& game, std::string_view theme) {
    const rt::Folder content(game.runtime().options().packageFolder, rt::Folder::Access::ReadOnly);
    rt::Value calendar = rt::parseJson(content.read("server/calendar.json").value());
    rt::Value rows = rt::Value::array();
    for (rt::Value row : calendar["events"].elements()) {
        rt::Value days = row["days"];
        if (row["theme"].text() == theme) days.setElement(1, days[1].toInt() + 2);
        rows.add(row.set("days", days));
    }
    return rt::toJson(calendar.set("events", rows));
}

TEST_F(ShippedContests, a_contest_that_is_prolonged_after_its_end_pays_each_place_once_and_a_better_one_too) {
    enum Sight { Seen, Paid, Unseen };  // what the player saw of the first end
    enum Link { Online, Offline };
    struct Case {
        const char* theme;
        int day;
        double score, scoreSince;  // 0 means no score
        int coins;                 // including the coins of the milestones
        Sight firstEnd = Seen;
        Link since = Online;
        int room = 20;  // how many more boosters the player can hold
    };
    const Case cases[] = {{"pie", 6, 1, 500, 20 + 100, Seen, Offline},
                          {"fizz", 8, 1, 500, 100, Paid, Offline},
                          {"harvest", 4, 2000, 0, 10, Seen, Online, 1},
                          {"harvest", 4, 2000, 0, 10, Unseen},
                          {"tug", 6, 1, 200, 10 + 40}};
    for (const Case& it : cases) {
        SCOPED_TRACE(testing::Message() << it.theme << ' ' << it.score << ' ' << it.firstEnd << it.since);
        level = LEVEL;
        begin(it.day, it.theme);
        if (event().eoc) {
            finishTheMap();
            level = Singleton::user().unlockedLevelId();
            comeBackAfter(0);
        }
        Singleton::user().adjustBooster("booster", "row_breaker", 20 - it.room);
        const int coins = Player::coins();
        score(it.score);
        const rt::Milliseconds untilTheEnd = rt::Milliseconds(event().endTime) - rt::now() + HOUR;
        if (it.firstEnd == Seen) coinsOfTheEndingAfter(untilTheEnd);
        if (it.firstEnd == Paid) comeBackAfter(untilTheEnd);
        game->server().content("calendar", prolonged(*game, it.theme));
        comeBackAfter(it.firstEnd == Unseen ? untilTheEnd : HOUR);
        comeBackAfter(0);
        // The prize is already paid, and the player sees its popup only now.
        if (it.firstEnd == Paid) comes("nothing");
        if (it.since == Offline) game->server().down();
        if (it.scoreSince > 0) score(it.scoreSince);
        game->restart();
        game->server().up();
        for (int arrival = 0; arrival < 2; ++arrival) comeBackAfter(2 * DAY);
        EXPECT_EQ(Player::coins(), coins + it.coins);
    }
}

TEST_F(ShippedContests, a_clock_that_was_ahead_of_a_contests_end_costs_nobody_its_prize) {
    constexpr rt::Milliseconds A_WHILE = HOUR / 4;  // until the server's list of contests is asked for again
    for (const auto& [day, theme, coins] : {std::tuple{6, "pie", 20 + 100}, {8, "fizz", 100}})
        for (const bool staysOpen : {false, true}) {
            level = LEVEL;
            begin(day, theme);
            if (event().eoc) {
                finishTheMap();
                level = Singleton::user().unlockedLevelId();
                comeBackAfter(0);
            }
            const auto setTheClock = [&](rt::Milliseconds by) {
                staysOpen ? setTheClockOfTheOpenGame(by) : comeBackAfter(by);
            };
            const int before = Player::coins();
            score(20);
            const rt::Milliseconds ahead = rt::Milliseconds(event().endTime) - rt::now() + HOUR;
            setTheClock(ahead);
            if (comes("EventEndRewardsPopup")) game->press("EventEndRewardsPopup/claimButton");
            setTheClock(A_WHILE);
            EXPECT_EQ(Player::coins(), before + (theme == std::string_view("pie") ? 20 : 10)) << theme;

            setTheClock(-ahead - A_WHILE);
            comes("nothing");
            score(500);
            setTheClock(0);
            coinsOfTheEndingAfter(ahead);
            EXPECT_EQ(Player::coins(), before + coins) << theme << staysOpen;
        }
}

TEST_F(ShippedContests, one_that_was_entered_only_by_a_clock_weeks_ahead_does_not_replace_todays) {
    begin(6, "pie");
    comeBackAfter(28 * DAY);
    comeBackAfter(0);
    winALevel();
    comeBackAfter(-28 * DAY);
    comeBackAfter(0);
    EXPECT_TRUE(Singleton::eventManager().isActive(id));
}

TEST_F(ShippedContests, a_request_that_comes_too_soon_waits_for_its_turn) {
    begin(6, "pie");
    Contests::instance().getGroup(event());
    game->wait(0.2);
    for (int i = 0; i < 3; ++i) Contests::instance().updateScore(event());
    game->wait(0.5);
    EXPECT_THAT(game->server().requests("pvp.updateScore"), testing::IsEmpty());
    game->wait(2);
    EXPECT_EQ(game->server().requests("pvp.updateScore").size(), 1);
}

TEST_F(ShippedContests, the_harvest_has_its_rivals_with_or_without_a_group_and_pays_by_rank) {
    begin(4, "harvest");
    ASSERT_TRUE(Singleton::eventManager().isActive(id));
    EXPECT_EQ(event().progress().pvpRealUsers.size(), 24) << "whom it ranks, however late he comes back";
    UserEventProgressVO::edit(id, [](auto& progress) { progress.pvpRealUsers.clear(); });
    const GSUsers alone = event().fakePvp->processUsers(event(), {}, "me");
    EXPECT_EQ(alone.size(), 25);
    EXPECT_EQ(event().fakePvp->processUsers(event(), {}, "me").back().display.name,
              alone.back().display.name);
    const auto nameOfAStranger = [this] {
        const rt::Value stranger = rt::parseJson(R"({"stranger": {"currentVal": 999}})");
        return event().fakePvp->processUsers(event(), stranger, "me").front().display.name;
    };
    EXPECT_EQ(nameOfAStranger(), nameOfAStranger());
    const GSUsers group = Contests::instance().processUsers(event());
    EXPECT_EQ(std::ranges::count_if(group, &GSUserInfo::isBot), 24);
    for (const GSUsers& rivals : {alone, group})
        for (const GSUserInfo& rival : rivals)
            EXPECT_TRUE(rival.isMe || rival.display.name != VantorIdentityManager::instance().displayName());
    EXPECT_FALSE(event().progress().pvpRealUsers.contains(Singleton::gs().clientId())) << "it opens his copy";

    const auto scoredByRivals = [this] {
        double sum = 0;
        for (const rt::Value& rival : event().progress().pvpFakeUsers) sum += rival["currentVal"].toDouble();
        return sum;
    };
    const double earlier = scoredByRivals();
    comeBackAfter(6 * HOUR);
    EXPECT_GT(scoredByRivals(), earlier);

    const std::size_t before = game->server().requests("pvp.updateScore").size();
    game->server().trouble("pvp.updateScore", Status{503});
    score(9000);
    game->wait(6);
    EXPECT_EQ(game->server().requests("pvp.updateScore").size(), before + 2);
    EXPECT_EQ(coinsOfTheEndingAfter(2 * DAY), 100);
}

TEST_F(ShippedContests, the_harvest_pays_by_where_its_rivals_ended_whenever_he_last_looked) {
    std::set<int> coins;
    for (const rt::Milliseconds untilHeLooksIn : {rt::Milliseconds(0), 30 * HOUR}) {
        begin(4, "harvest");
        score(600);
        if (untilHeLooksIn > 0) comeBackAfter(untilHeLooksIn);
        coinsOfTheEndingAfter(3 * DAY - untilHeLooksIn);
        coins.insert(Player::coins());
    }
    EXPECT_EQ(coins.size(), 1u) << testing::PrintToString(coins);

    begin(4, "harvest");
    score(600);
    game->server().down();
    EXPECT_GT(coinsOfTheEndingAfter(3 * DAY), 0) << "by the rivals whom the device knows";
}

TEST_F(ShippedContests, a_team_is_picked_wins_a_round_and_is_paid_once_for_each) {
    begin(6, "tug");
    tapBadge("TVTBadge");
    game->press("EventIntroPopup/playBtn");
    game->press("button_next");
    game->press("team02_button");
    ASSERT_TRUE(game->waitToSee("MiniMapDisplayPopup", 20));
    game->press("node0/containerButton");
    game->press("TeamVsTeamPlayLevelPopup/button_next");
    game->winAndSee("TvtLevelCompletedPopup");
    game->press("TvtLevelCompletedPopup/button_next");
    ASSERT_TRUE(game->waitToSee("EventTvTLearderboardPopup", 20)) << game->tree();
    ASSERT_TRUE(game->waitToSee("MiniMapDisplayPopup", 20));
    EXPECT_EQ(event().tvt->user->score(), 10);
    score(200);
    const std::string firstGroup = event().tvt->groupId;

    comeBackAfter(DAY);
    const int coins = Player::coins();
    game->server().trouble("pvp.ackReward", AnswerLost{});
    if (!comes("EventTeamTimesUpPopup")) tapBadge("TVTBadge");
    game->waitUntil(
        [&] { return game->shows("EventTeamTimesUpPopup/playButton") || game->shows("GenericPopup"); });
    comeBackAfter(0);
    if (comes("EventTeamTimesUpPopup")) game->press("EventTeamTimesUpPopup/playButton");
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_NE(event().tvt->groupId, firstGroup);
    EXPECT_EQ(event().tvt->user->score(), 0);
    EXPECT_FALSE(event().progress().teamPicked || event().progress().completed);

    score(201);
    EXPECT_EQ(coinsOfTheEndingAfter(DAY), 10);
}

TEST_F(ShippedContests, a_round_is_paid_although_the_server_has_forgotten_the_team) {
    begin(6, "tug");
    score(200);
    forgetTheGroups();

    const int coins = Player::coins();
    comeBackAfter(DAY);
    if (comes("EventTeamTimesUpPopup")) game->press("EventTeamTimesUpPopup/playButton");
    comeBackAfter(0);
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_EQ(event().progress().previousRoundIndex, 1);
}

TEST_F(ShippedContests, a_team_round_that_ends_in_mid_level_is_paid_once_and_counts_its_last_win) {
    begin(6, "tug");
    score(200);
    UserEventProgressVO::edit(id, [](auto& progress) { progress.teamPicked = true; });
    const int coins = Player::coins();
    tapBadge("TVTBadge");
    if (game->waitToSee("EventIntroPopup", 3)) game->press("EventIntroPopup/playBtn");
    game->press("node0/containerButton");
    game->press("TeamVsTeamPlayLevelPopup/button_next");
    game->waitForTheBoard();
    Recorder ear;
    rt::Value reported;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& sent) {
        if (sent["source"] == "event") reported.add(sent["currency_cd"]);
    });
    game->runtime().time().advance(DAY / 1000);
    game->wait(5);
    game->winAndSee("TvtLevelCompletedPopup");
    game->press("TvtLevelCompletedPopup/button_next");
    ASSERT_TRUE(game->waitToSee("EventTeamTimesUpPopup", 40)) << game->tree();
    ASSERT_TRUE(game->waitToSee("EventTeamTimesUpPopup/playButton"));
    EXPECT_TRUE(game->showsText("210"));
    game->press("EventTeamTimesUpPopup/playButton");
    EXPECT_EQ(rt::toJson(reported), R"(["coins","uranium","extra_pack"])");
    comeBackAfter(0);
    EXPECT_FALSE(comes("EventTeamTimesUpPopup"));
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_EQ(event().tvt->user->score(), 0);
}

TEST_F(ShippedContests, a_team_round_that_ends_over_its_open_map_brings_the_result) {
    begin(6, "tug");
    score(200);
    UserEventProgressVO::edit(id, [](auto& progress) { progress.teamPicked = true; });
    tapBadge("TVTBadge");
    if (game->waitToSee("EventIntroPopup", 3)) game->press("EventIntroPopup/playBtn");
    ASSERT_TRUE(game->waitToSee("MiniMapDisplayPopup", 20));
    game->runtime().time().advance(DAY / 1000);
    EXPECT_TRUE(game->waitToSee("EventTeamTimesUpPopup", 20)) << game->tree();
    EXPECT_FALSE(game->shows("MiniMapDisplayPopup"));
}

TEST_F(ShippedContests, links_open_their_contests) {
    for (const auto& [day, theme, code, popup] : {std::tuple{4, "harvest", "COE", "EventHelpPopup"},
                                                  {6, "tug", "TVT", "EventIntroPopup"},
                                                  {11, "showboat", "HRE", "HighRollersIntroPopup"},
                                                  {12, "league", "WL", "WeekendLeaguePreEventPopup"}}) {
        begin(day, theme);
        game->launchOptions().url = std::string("hollowmere://Hollowmere?action=openEvent&event=") + code;
        comeBackAfter(0);
        EXPECT_TRUE(comes(popup)) << code;
    }
}

// The server lists the contest while the player is at home, and it begins when home loads again.
TEST_F(ShippedContests, a_link_opens_a_contest_that_is_news_to_the_game_unless_that_takes_long) {
    for (const bool takesLong : {false, true}) {
        begin(2, "river");
        game->launchOptions().url = "hollowmere://Hollowmere?action=openEvent&event=COE";
        comeBackAfter(2 * DAY);
        if (takesLong) game->runtime().time().advance(3600);
        EXPECT_EQ(comes("EventHelpPopup"), !takesLong) << game->tree();
    }
}

struct LakesideLeague : ShippedContests {
    void enter() {
        begin(12, "league");
        const int coins = Player::coins();
        tapBadge("WLBadge");
        game->press("purchaseButton");
        game->press("registerButton");
        EXPECT_EQ(Player::coins(), coins - 30);
        comeBackAfter(DAY);
        ASSERT_TRUE(Singleton::eventManager().isActive(id));
    }
    int coinsOfItsPrizeAfter(rt::Milliseconds away) {
        const int before = Player::coins();
        comeBackAfter(away);
        for (int arrival = 0; arrival < 3; ++arrival) {
            if (comes("WeekendLeagueRewardsPopup")) game->press("WeekendLeagueRewardsPopup/claimButton");
            comeBackAfter(0);
        }
        return Player::coins() - before;
    }
    // The number of popups that show the prize, until home stays quiet.
    int timesItIsTold() {
        int told = 0;
        for (int quiet = 0; quiet < 8; game->wait(0.5)) {
            BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
            quiet = popup ? 0 : quiet + 1;
            if (!popup || popup->state() != BaseUIBuilderPopup::State::Open) continue;
            game->wait(20);  // for late responses, while the player reads
            const bool isItsOwn = popup->name() == "WeekendLeagueRewardsPopup";
            told += isItsOwn ||
                    game->textOf("FakeClaimPopup/title") == Singleton::textManager().getText(event().title);
            isItsOwn ? game->press("WeekendLeagueRewardsPopup/claimButton") : popup->closePopUp();
        }
        return told;
    }
};

TEST_F(LakesideLeague, is_closed_to_whoever_did_not_register) {
    begin(12, "league");
    EXPECT_NE(game->textOf("WLBadge/timerText"), "Closed");
    comeBackAfter(DAY);
    EXPECT_TRUE(game->waitUntil([&] { return game->textOf("WLBadge/timerText") == "Closed"; }, 30));
}

TEST_F(LakesideLeague, is_explained_before_anybody_registers) {
    begin(12, "league");
    comes("nothing");
    changeProgress(id, R"({"shownPopups": []})");  // as if home had not shown the introduction yet
    game->press("WLBadge");
    for (int page = 0; page < 2; ++page) {
        game->press("EventWeekendLeagueHelpPopup/nextButton");
        game->wait(1);
    }
    EXPECT_TRUE(game->waitToSee("WeekendLeaguePreEventPopup"));
}

TEST_F(LakesideLeague, who_survives_and_wins_the_final_is_paid_once) {
    enter();
    score(40);
    comeBackAfter(DAY);
    EXPECT_FALSE(event().pvp->user->weekendLeagueDisqualified);
    EXPECT_EQ(std::ranges::count_if(event().pvp->users, &GSUserInfo::weekendLeagueDisqualified), 13);
    EXPECT_TRUE(comes("WeekendLeagueLeaderboardPopup") && game->showsText("Finalists are paid by rank"));
    EXPECT_TRUE(game->shows("safeFrame")) << "the second is in no danger either";
    score(100);
    EXPECT_EQ(coinsOfItsPrizeAfter(100 * DAY), 100);
}

TEST_F(LakesideLeague, who_is_out_is_paid_once_and_scores_no_more) {
    enter();
    score(2);
    EXPECT_EQ(coinsOfItsPrizeAfter(DAY), 10);
    EXPECT_TRUE(event().pvp->user->weekendLeagueDisqualified);
    score(100);
    EXPECT_EQ(event().pvp->user->score(), 2);
    EXPECT_EQ(coinsOfItsPrizeAfter(DAY), 0);
}

TEST_F(LakesideLeague, who_was_out_only_by_a_clock_that_was_ahead_can_still_win) {
    enter();
    const int coins = Player::coins();
    score(2);
    setTheClockOfTheOpenGame(DAY);
    EXPECT_EQ(Player::coins(), coins + 10);
    setTheClockOfTheOpenGame(-DAY);
    score(40);
    EXPECT_EQ(event().pvp->user->rank, 0);
    setTheClockOfTheOpenGame(DAY);
    score(100);
    coinsOfItsPrizeAfter(DAY);
    EXPECT_EQ(Player::coins(), coins + 100);
}

TEST_F(LakesideLeague, who_is_out_without_a_star_reads_it_on_the_badge) {
    enter();
    EXPECT_NE(game->textOf("WLBadge/timerText"), "Out");
    EXPECT_EQ(coinsOfItsPrizeAfter(DAY), 0);
    EXPECT_TRUE(game->waitUntil([&] { return game->textOf("WLBadge/timerText") == "Out"; }, 30));
    EXPECT_TRUE(game->waitUntil([&] { return game->shows("WLBadge/notification"); }, 10));
}

TEST_F(LakesideLeague, that_owes_nothing_is_not_asked_for_once_it_is_over) {
    enter();
    comeBackAfter(3 * DAY);
    game->server().forgetRequests();
    comeBackAfter(DAY);
    game->wait(10);
    EXPECT_THAT(game->server().requests("pvp.getGroup"), testing::IsEmpty());
    EXPECT_THAT(game->server().requests("pvp.claimReward"), testing::IsEmpty());
}

TEST_F(LakesideLeague, who_won_a_round_without_a_network_has_survived_it) {
    for (const int roundsOffline : {1, 2}) {
        enter();
        score(2);
        game->server().down();
        score(40);
        if (roundsOffline == 1) game->server().up();
        comeBackAfter(DAY);
        EXPECT_FALSE(event().pvp->user->weekendLeagueDisqualified) << roundsOffline;
        score(100);
        game->server().up();
        EXPECT_EQ(coinsOfItsPrizeAfter(DAY), 100) << roundsOffline;
    }
}

TEST_F(LakesideLeague, its_prize_is_paid_once_and_told_once_whoever_comes_first) {
    enum First { ThePopup, TheSettling, TheSettlingAndASlowServer };
    for (const First first : {ThePopup, TheSettling, TheSettlingAndASlowServer}) {
        SCOPED_TRACE(first);
        enter();
        score(2);
        const int coins = Player::coins();
        comeBackAfter(DAY);
        ASSERT_TRUE(comes("WeekendLeagueRewardsPopup"));
        if (first != ThePopup) {  // the prize was paid, but the game was closed before the player tapped
            if (first == TheSettlingAndASlowServer)
                for (const char* request : {"pvp.getGroup", "pvp.updateScore"})
                    game->server().trouble(request, Late{8000});
            game->kill();
            game->toHub(level);
        }
        EXPECT_EQ(timesItIsTold(), 1);
        for (int arrival = 0; arrival < 2; ++arrival) {
            Singleton::eventRewardManager().settleAll();
            comeBackAfter(arrival * 3 * DAY);
            EXPECT_EQ(timesItIsTold(), 0);
        }
        EXPECT_EQ(Player::coins(), coins + 10);
    }
}

TEST_F(LakesideLeague, its_prize_lets_another_that_waits_be_seen) {
    enter();
    score(2);
    comeBackAfter(DAY);
    ASSERT_TRUE(comes("WeekendLeagueRewardsPopup"));
    bool isSeen = false;
    Rewarder::showRewardPopup(rewardNamed("coins", 10), {.onClose = [&] { isSeen = true; }});
    EXPECT_EQ(timesItIsTold(), 1);
    EXPECT_TRUE(isSeen);
}

TEST_F(LakesideLeague, pays_who_is_at_home_as_it_ends) {
    enter();
    score(140);
    comeBackAfter(2 * DAY - 13 * HOUR);
    comes("nothing");
    const int coins = Player::coins();
    game->runtime().time().advance(double(event().endTime - EventClock::now()) / 1000 + 1);
    game->wait(10);
    EXPECT_EQ(timesItIsTold(), 1);
    EXPECT_EQ(Player::coins(), coins + 100);
}

TEST_F(LakesideLeague, a_prize_whose_rank_comes_late_is_offered_in_the_same_visit) {
    enter();
    score(140);
    game->server().trouble("pvp.claimReward", Status{503});
    comeBackAfter(2 * DAY);
    EXPECT_TRUE(comes("WeekendLeagueRewardsPopup"));
}

TEST_F(LakesideLeague, whom_the_server_has_forgotten_still_has_survived) {
    enter();
    score(40);
    comeBackAfter(DAY);
    forgetTheGroups();
    comeBackAfter(0);
    comeBackAfter(0);
    EXPECT_EQ(event().pvp->user->score(), 40);
    EXPECT_FALSE(event().pvp->user->weekendLeagueDisqualified);
}

TEST_F(ShippedContests, a_pot_is_doubled_banked_and_lost) {
    begin(11, "showboat");
    CollectorFlowManager& flow = Singleton::eventManager().collectorFlowManager(event());
    const EventPointCollectorDef& pot = *event().pointCollector;
    ASSERT_TRUE(event().onLevelWin(LEVEL, ""));
    const int first = pot.totalPoints;
    flow.betFlow();
    event().onLevelWin(LEVEL, "");
    game->wait(2);
    flow.saveFlow();
    game->wait(2);
    EXPECT_EQ(event().pvp->user->score(), 2 * first);

    event().onLevelWin(LEVEL, "");
    flow.betFlow();
    event().onLevelFail(LEVEL, "");
    flow.saveFlow();
    comeBackAfter(0);
    EXPECT_EQ(event().progress().count, 2 * first);
    EXPECT_EQ(event().pointCollector->totalPoints, 0);
}

TEST_F(ShippedContests, an_open_leaderboard_follows_the_server) {
    begin(1, "lantern");
    finishTheMap();
    level = Singleton::user().unlockedLevelId();
    comeBackAfter(0);
    score(400);
    comeBackAfter(0);
    comes("nothing");
    game->press("nextLevelButton");
    game->press("EocIntroPopup/buttonLeaderboard");
    ASSERT_TRUE(game->waitToSee("EoCLeaderBoardPopup", 3));
    EXPECT_FALSE(game->showsText("390"));
    game->server().player("bo").call("ldrbd.update",
                                     rt::Value::object({{"leaderboardId", id}, {"score", 390}}));
    game->runtime().enterBackground();
    game->runtime().time().advance(HOUR / 1000.0);
    game->runtime().enterForeground();
    game->wait(3);
    EXPECT_TRUE(game->showsText("390"));
}

TEST_F(ShippedContests, the_cup_ranks_on_all_its_boards_and_pays_at_its_end) {
    begin(8, "fizz");
    finishTheMap();
    level = Singleton::user().unlockedLevelId();
    comeBackAfter(0);
    ASSERT_TRUE(Singleton::eventManager().isActive(id));
    EXPECT_EQ(event().leaderboard->users.size(), 25);
    score(400);
    comeBackAfter(0);
    EXPECT_TRUE(event().leaderboard->topUser()->isMe);
    EXPECT_TRUE(event().composite->getEventByType("FIR")->leaderboard->knowsThePlayer());

    const int coins = Player::coins();
    game->server().player("bo").call("ldrbd.update",
                                     rt::Value::object({{"leaderboardId", id}, {"score", 390}}));
    comeBackAfter(7 * DAY);
    EXPECT_EQ(event().leaderboard->users[1].score(), 390) << "he has played on since they last looked";
    coinsOfTheEndingAfter(0);
    EXPECT_EQ(Player::coins(), coins + 100);
}

}  // namespace
