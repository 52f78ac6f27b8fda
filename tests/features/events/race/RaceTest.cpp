/*
 * Runs a player's race against bots under a clock, network and level that the tests set by hand,
 * and checks places, prizes, difficulty, the choice of event and the bots' timing. Progress lives
 * in the RaceEventPersistence singleton, not in a round: a test sets the clock and the levels
 * beaten, builds a new round on that record, calls updateProgress and reads the places. The first
 * round built records the start, so the clock has to be right by then.
 */
#include "support/Race.h"
#include "features/album/StickerManager.h"
#include "features/events/race/RaceEventRewardsController.h"
#include "features/events/race/RaceRound.h"
#include "features/events/race/TimeBotCreator.h"
#include "features/notifications/LocalNotificationDef.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

constexpr double HOUR = 3'600'000;
constexpr RaceEventInstanceVO TEN_LEVELS{.id = 1, .endTime = 1000 * HOUR, .amountOfLevels = 10};

struct World : ITimeProvider, INetworkProvider, IUserLevelProvider {
    rt::Milliseconds now = 0;
    bool online = true;
    int level = 40;
    rt::Milliseconds getTime() const override { return now; }
    bool isNetworkAvailable() const override { return online; }
    int getUserCurrentLevel() const override { return level; }
    int getMaxLevelAvailable() const override { return 200; }
};

// Bots that need 10, 20, 30 and 40 hours and never rest.
struct FourBots : IBotCreator {
    std::vector<RaceBotVO> getBots() const override {
        std::vector<RaceBotVO> bots;
        // With ten levels the first bot beats one an hour and the last one every four hours. The
        // longest time, 144,000,000 ms, still fits an int.
        for (int tens = 1; tens <= 4; ++tens) bots.push_back({.duration = int(tens * 10 * HOUR)});
        return bots;
    }
};

struct Race : testing::Test {
    // Each call builds a new round on the same record. The bots of FourBots name no strategy, yet
    // they advance evenly: after 5.5 of its 10 hours the first has 5 whole levels.
    RaceRoundWithBots round(RaceEventInstanceVO instance = TEN_LEVELS) {
        return {race, FourBots(), {{{.name = "steady", .buckets = {{0, 0, 1, 1}}}}}, instance, world, world};
    }
    std::vector<int> positionsAt(double hours, int levels) {
        world.now = rt::Milliseconds(hours * HOUR);
        race.setUserLevelsBeaten(levels);
        RaceRoundWithBots now = round();
        now.updateProgress();
        return now.getPositions();
    }

    test::Services game;
    World world;
    // Declared after game, because members are initialised in the order written and the services
    // have to be up first. A restart calls for fetching it anew.
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
};

}  // namespace

TEST_F(Race, won_levels_move_the_player_and_hours_move_the_others) {
    EXPECT_THAT(round().getPositions(), ElementsAre(0, 1, 2, 3, 4));
    // By now the bots of 10 and 20 hours have come 5.5 and 2.75 levels far, so the player's 4 fall
    // between them.
    EXPECT_THAT(positionsAt(5.5, 4), ElementsAre(1, 0, 2, 3, 4));
    EXPECT_THAT(positionsAt(5.5, 5), ElementsAre(0, 1, 2, 3, 4)) << "level with a bot, the player is ahead";
    EXPECT_EQ(race.getUserLevelsBeatenSeen(), 5);
    EXPECT_EQ(race.getRoundNumber(), 1);

    game.restart();
    world.online = false;
    // At 45 hours even the bot of 40 hours would be through and the round over. The 5 expected
    // below was saved before the restart.
    world.now = rt::Milliseconds(45 * HOUR);
    auto& saved = RaceEventPersistence::getInstance();
    RaceRoundWithBots offline(saved, FourBots(), {}, TEN_LEVELS, world, world);
    offline.updateProgress();
    EXPECT_EQ(offline.racers()[1]->getLevelProgress(), 5) << "without a network nobody moves";
    EXPECT_FALSE(offline.hasEnded());
}

TEST_F(Race, comes_back_with_the_backends_copy_and_the_better_run_goes_on) {
    race.setRaceEventId(1);
    race.setRaceRoundInfo({true, 0}, 1);
    race.setUserLevelsBeaten(4);
    const rt::Value copy = Singleton::gs().state();
    // Each pair holds the levels beaten here and those expected after recovery. Without a race
    // here the copy is taken, against 3 levels its 4 win, and 6 levels stay.
    for (const auto& [levelsHere, levels] : {std::pair{0, 4}, {3, 4}, {6, 6}}) {
        race.clearRaceEvent();
        if (levelsHere > 0) {
            race.setRaceEventId(1);
            race.setRaceRoundInfo({true, 0}, 1);
            race.setUserLevelsBeaten(levelsHere);
        }
        Singleton::user().onStateRecovered(copy);
        EXPECT_TRUE(race.isRoundActive());
        EXPECT_EQ(race.getUserLevelsBeaten(), levels);
    }
}

TEST_F(Race, pays_once_and_so_does_the_next_of_the_same_regatta) {
    race.setRaceEventId(1);
    // Both races have event 1 and round number 1 and differ only in their time, which must be
    // enough to make the second payable. Every payRace comes from a new controller, so the
    // controller can't be what remembers the payment.
    for (const int minutes : {0, 5}) {
        race.setRaceRoundInfo({true, double(rt::now() + minutes * 60'000)}, 1);
        const int before = Singleton::user().getCurrencyBalance("coins");
        for (int twice = 0; twice < 2; ++twice) RaceEventRewardsController().payRace(0);
        EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), before + 40);
    }
}

TEST_F(Race, ends_when_the_player_or_three_others_have_finished) {
    // Places count from 0. At 9 hours the first bot also has 9 levels and the tie goes to the
    // player. At 25 hours two bots are through and the race goes on; the third arrives at 30 and
    // ends it.
    const struct {
        double hours;
        int levels;
        bool ended;
        int place;
    } cases[] = {{9, 9, false, 0}, {12, 9, false, 1}, {12, 10, true, 1}, {25, 9, false, 2}, {31, 9, true, 3}};
    for (const auto& c : cases) {
        race.clearRaceEvent();
        world.now = 0;
        // Built only for its effect on the record: the race starts at time 0, so c.hours is the
        // time raced.
        round();
        world.now = rt::Milliseconds(c.hours * HOUR);
        race.setUserLevelsBeaten(c.levels);
        RaceRoundWithBots now = round();
        now.updateProgress();
        EXPECT_EQ(now.hasEnded(), c.ended) << c.hours;
        // The bots finish in 1970, by `world`. The player finishes by the game's clock, so always after them.
        EXPECT_EQ(now.getPlayerPosition(), c.place) << c.hours;
    }
}

TEST_F(Race, a_win_makes_the_rivals_faster_and_every_second_loss_slower) {
    std::vector<int> tiers;
    // The 10 is a win and lifts the tier to 1. Of the four losses the second and the fourth each
    // take one off. Only the round is cleared in between, because tier and losses have to carry
    // over.
    for (const int levels : {10, 0, 0, 0, 0}) {
        race.clearRaceRoundInfo();
        world.now = 0;
        round();
        race.setUserLevelsBeaten(levels);
        RaceRoundWithBots now = round();
        if (levels == 0) world.now = rt::Milliseconds(50 * HOUR);
        now.updateProgress();
        now.finish();
        tiers.push_back(race.getUserDifficultyModifier());
        EXPECT_EQ(race.getUserWinStreak(), levels == 10);
        EXPECT_FALSE(now.isCurrent());
    }
    EXPECT_THAT(tiers, ElementsAre(1, 1, 0, 0, -1));
}

TEST_F(Race, after_its_time_the_last_round_ends_the_event) {
    race.setRaceEventId(1);
    race.setTutorialSeen(true);
    RaceEventInstanceVO over = TEN_LEVELS;
    over.endTime = 1;
    // The end time itself already counts as over: at 0 the event outlives the finished round, at 1
    // it closes with it.
    round(over).finish();
    EXPECT_TRUE(race.isInProgress());
    world.now = 1;
    round(over).finish();
    EXPECT_FALSE(race.isInProgress());
    EXPECT_TRUE(race.getTutorialSeen());
}

TEST_F(Race, runs_for_those_who_are_far_enough_and_goes_on_after_its_time) {
    // An entry begins with id, start, end and lowest level. The start is included and the end is
    // not: event 1 is found at 100 but no longer at 200. At 199 a player of level 59 is one short
    // of it and gets event 2.
    const RaceEventInstanceFinder finder({{1, 100, 200, 60, 5}, {2, 100, 300, 30, 5}}, race, world, world);
    const std::tuple<int, int, int> cases[] = {{99, 70, 0},  {100, 60, 1}, {199, 59, 2},
                                               {200, 70, 2}, {300, 70, 0}, {150, 29, 0}};
    for (const auto& [now, level, id] : cases) {
        world.now = now;
        world.level = level;
        EXPECT_EQ(finder.getActiveEventInstance().value_or(RaceEventInstanceVO{}).id, id) << now;
    }

    race.setRaceEventId(1);
    using enum RequirementResult;
    const auto inProgress = [&](std::optional<double> overtime) {
        return AlreadyInProgressRequirement(race, finder, overtime, world).evaluate();
    };
    world.now = 249;
    // The level is still 29 from the last case, too low for either event, and event 1 ended at
    // 200. It is found because the record names it.
    EXPECT_EQ(finder.getActiveEventInstance()->id, 1);
    EXPECT_EQ(inProgress(50), TRUE);
    EXPECT_EQ(inProgress({}), CONTINUE);
    // The end at 200 plus an overtime of 50 makes 250, the first moment that no longer counts.
    world.now = 250;
    EXPECT_EQ(inProgress(50), CONTINUE);
    race.setRaceEventId(9);
    world.level = 70;
    EXPECT_EQ(inProgress(5000), CONTINUE) << "its instance is gone";
    EXPECT_EQ(finder.getActiveEventInstance()->id, 2);
}

TEST_F(Race, an_event_that_ended_between_two_races_makes_way_for_the_next) {
    const RaceEventInstanceFinder finder({{1, 100, 200, 0, 5}, {2, 300, 400, 0, 5}}, race, world, world);
    // Plays a start of the game at the given time: a new activator keeps or replaces the saved
    // event, and the id then on record is returned.
    const auto arriveAt = [&](int now) {
        world.now = now;
        rt::make<RaceEventActivator>(Requirements(), nullptr, std::vector<std::string>(), race, finder)
            ->init();
        return race.getRaceEventId();
    };
    EXPECT_EQ(arriveAt(150), 1);
    race.setUserWinStreak(3);
    EXPECT_EQ(arriveAt(250), 1);
    race.setRaceRoundInfo({true, 150}, 1);
    EXPECT_EQ(arriveAt(350), 1) << "a race that was begun can be finished";
    race.clearRaceRoundInfo();
    EXPECT_EQ(arriveAt(350), 2);
    EXPECT_EQ(race.getUserWinStreak(), 0);
}

TEST_F(Race, the_bots_need_about_the_time_that_is_configured) {
    rt::Random random(7);
    race.setPlayerAvatar("fox");
    const RaceEventBotsConfigVO bots = *RaceEventBotsConfigVO::get();
    // Each pair holds a difficulty tier and the hours it adds to every bot. They are taken off
    // again to compare all tiers with one list: at tier 1 the first bot needs about 7 hours, and 7
    // - (-1) is 8.
    for (const auto& [tier, modifier] : {std::pair{0, 0}, {1, -1}, {5, -2}, {-1, 2}, {-7, 4}}) {
        race.setUserDifficultyModifier(tier);
        for (int races = 0; races < 50; ++races) {
            RaceEventRandomAvatarSelector avatars({"fox", "owl", "pig", "hen", "dog"}, race, random);
            std::vector<double> hours;
            std::set<std::string> faces;
            for (const RaceBotVO& bot :
                 TimeBotCreator(bots, *raceStrategies(), race, avatars, random, world).getBots()) {
                hours.push_back(bot.duration / HOUR - modifier);
                faces.insert(bot.avatar);
            }
            std::ranges::sort(hours);
            using testing::DoubleNear;
            EXPECT_THAT(hours, ElementsAre(DoubleNear(8, 2), DoubleNear(26, 2), DoubleNear(52, 2),
                                           DoubleNear(60, 2)));
            // Four names in the set mean that no two of the four bots share a face. The fox is
            // missing because the player wears it.
            EXPECT_THAT(faces, ElementsAre("dog", "hen", "owl", "pig"));
        }
    }
}

TEST_F(Race, the_level_chooses_the_bots_and_no_bot_is_there_at_once) {
    rt::Random random;
    const auto range = [](int from, int to, double duration) {
        return RaceEventBotRangeVO{from, to, {{0, 0, -5}}, {{duration, 0, "steady"}}};
    };
    const RaceEventBotsConfigVO bots{{range(10, 20, 100'000), range(-1, -1, 200'000), range(30, -1, 3)}};
    // Level 15 gets 100,000 - 5 = 99,995, and level 5, below the ranges, gets the same. Level 200
    // is the highest World has and takes the entry from -1 to -1. At level 30 the sum is 3 - 5 =
    // -2, which is raised to a minute.
    for (const auto& [level, duration] : {std::pair{15, 99'995}, {5, 99'995}, {200, 199'995}, {30, 60'000}}) {
        world.level = level;
        RaceEventRandomAvatarSelector avatars({}, race, random);
        EXPECT_EQ(TimeBotCreator(bots, {}, race, avatars, random, world).getBots().at(0).duration, duration);
    }
}

TEST(RaceStrategy, follows_its_pieces_and_rests_on_flat_ones) {
    // A piece holds start time, start way, end time and end way. Time 0.875 is halfway through the
    // last piece, so the way is halfway between 0.4 and 1, at 0.7.
    const StepInterpolatedStrategy strategy(
        {"", true, {{0, 0, 0.5, 0.4}, {0.5, 0.4, 0.75, 0.4}, {0.75, 0.4, 1, 1}}});
    strategy.validate();
    for (const auto& [time, way] :
         {std::pair{0., 0.}, {0.25, 0.2}, {0.6, 0.4}, {0.75, 0.4}, {0.875, 0.7}, {1., 1.}})
        EXPECT_DOUBLE_EQ(strategy.getProgress(time), way);
    // The way stays at 0.4 from 0.5 to 0.75, and the earliest of these times is the answer.
    EXPECT_DOUBLE_EQ(*strategy.timeOfReaching(0.4), 0.5);
    EXPECT_FALSE(strategy.timeOfReaching(1.1));

    const std::pair<std::vector<RaceEventBucketVO>, const char*> faults[] = {
        {{{0.1, 0, 1, 1}}, "First Bucket"},
        {{{0, 0, 1, 0.9}}, "y_min can't be different to 1. Last Bucket."},
        {{{0, 0, 0.5, 0.5}, {0.6, 0.5, 1, 1}},
         "not continuous in X, prev_bucket: 0 - x_max: 0.5, curr_bucket: 1"},
        {{{0, 0, 0.5, 0.5}, {0.5, 0.6, 1, 1}}, "not continuous in y"}};
    for (const auto& [buckets, message] : faults) {
        try {
            StepInterpolatedStrategy({"", true, buckets}).validate();
            ADD_FAILURE() << message;
        } catch (const rt::LoadError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(message));
        }
    }
}

TEST(RaceStrategy, tells_when_the_first_rival_goes_past) {
    const RaceEventProgressionStrategyVO strategies{
        {{"steady", true, {{0, 0, 1, 1}}}, {"late", true, {{0, 0, 0.9, 0.1}, {0.9, 0.1, 1, 1}}}}};
    // Half the way takes the steady bot 10,000 ms. A strategy that isn't listed counts as even
    // progress, which gives 9,000. The late bot has the shortest race but reaches 0.5 only after
    // about 9,444, so 9,000 is the least.
    const std::vector<RaceBotVO> bots{
        {0, 20'000, "", "steady"}, {0, 18'000, "", "?"}, {0, 10'000, "", "late"}};
    EXPECT_DOUBLE_EQ(*getOvertakeTimeInMillisecs(bots, strategies, 0.5), 9000);
    EXPECT_FALSE(getOvertakeTimeInMillisecs(bots, strategies, 1.1));
}

TEST_F(Race, pays_by_place_and_by_the_wins_before_it) {
    const auto entry = [](int from, int to, int coins) {
        return RaceEventStreakRewardsVO{
            from, to, {{"1", rt::Value::array({rt::Value::object({{"name", "coins"}, {"amount", coins}})})}}};
    };
    // Both ends of a streak range are included. The place passed to getRewards counts from 0 while
    // the table's key counts from 1, so place 0 finds the prize under "1" and place 3 finds
    // nothing.
    const RaceEventRewardsController prizes({entry(0, 1, 10), entry(2, 4, 20)});
    EXPECT_EQ(prizes.getRewards(1, 0).at(0).amount, 10);
    EXPECT_EQ(prizes.getRewards(2, 0).at(0).amount, 20);
    EXPECT_TRUE(prizes.getRewards(5, 0).empty());
    EXPECT_TRUE(prizes.getRewards(0, 3).empty());
}

TEST_F(Race, promises_whom_no_sticker_is_missing_coins_in_place_of_a_pack) {
    const auto third = [] { return RaceEventRewardsController().getRewards(0, 0).at(2); };
    EXPECT_EQ(third().name, "extra_pack");
    for (StickerDef* each : Singleton::stickerManager().getStickersDefs()) each->awardSticker(3);
    EXPECT_EQ(third().name, "coins");
}

TEST(RaceCalendar, brings_the_race_of_the_day_and_keeps_it_while_it_may_still_be_raced) {
    constexpr rt::Milliseconds FIRST_DAY = 1'798'416'000'000, DAY = 86'400'000;
    // The race that began on day 9 is still there on day 13, and on day 14 a new one takes over.
    // The clock stands 1 ms into the day.
    for (const auto& [day, start] : {std::pair{2, 0}, {9, 9}, {13, 9}, {14, 14}}) {
        test::Services game({.now = FIRST_DAY + day * DAY + 1, .live = true});
        game.wait(5);
        const std::vector<RaceEventInstanceVO> races = RaceEventLiveConfigVO::get()->instances;
        ASSERT_EQ(races.size(), 2);
        EXPECT_GT(races[0].startTime, double(FIRST_DAY + 14 * DAY)) << "the shipped one is for later";
        EXPECT_EQ(races[1].startTime, double(FIRST_DAY + start * DAY)) << day;
        EXPECT_EQ(races[1].amountOfLevels, 15);
    }
}
