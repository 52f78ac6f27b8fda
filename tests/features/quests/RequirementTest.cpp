/*
 * Feeds reports to quest requirements and checks what they add up to: matching, multipliers,
 * booster bonuses, saving and loading, and which levels count at all. Each test first puts the
 * player in a state (round, attempts, events, open map, source of the level), then builds a
 * Requirement from quest data and calls update, failLevel or isLevelValid on it. That state is
 * held in singletons and saved records and not passed as arguments, so it has to be set before the
 * call whose result is checked.
 */
#include "QuestGround.h"
#include "features/events/EventManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/RoundRecord.h"

namespace {

using namespace game;
using rt::parseJson;
using Requirements = test::QuestGround;

// Takes the inside of a JSON object without its braces, so a caller can join a shared member and a
// row's own members, with the comma between them, before the braces go on.
Requirement requirementOf(std::string_view members) {
    return RequirementFactory::createRequirement(QuestVO::from(parseJson("{" + std::string(members) + "}")))
        .value();
}

// Attempts count from 1, and the multiplier tests depend on that: 1 triples, 2 doubles, 3 leaves
// the amount as it is. The round and the user's attempt count are set together so that both speak
// of the same level.
void startAttempt(int level, int attempt) {
    RoundRecord{.level = level, .place = level}.save();
    Singleton::user().setLevelValue("statsAttempts", level, attempt);
}

TEST_F(Requirements, count_only_what_their_quest_asks_for) {
    startAttempt(17, 3);  // at the third attempt nothing is multiplied
    const struct {
        const char* quest;
        // The values of a report are level, target, quest type and amount. Heist rows show that
        // amounts are not always summed: 2, 3 and 2 end at 3, not 7. Spending takes the negative
        // amounts, so -30 counts as 30 and +50 is left out.
        QuestTrackers reports;
        // The count over the quantity. Drinks of 8 and 5 stop at 10/10, while item usage keeps its
        // overshoot: 3 gives 3/2, and the 1 that follows adds nothing. With no quantity in the
        // quest the goal reads 1000000.
        const char* progress;
        // Kept apart from the progress text because a full count need not mean complete: the
        // rainbow quest for an event reads 2/2 and is still open.
        bool complete;
    } cases[] = {
        {R"("quest_type": "Drink Collection", "target": "red", "quantity": 10)",
         {{17, "red", "Drink Collection", 8}, {17, "blue", "Drink Collection", 9}, {17, "red", "Create", 1}},
         "8/10",
         false},
        {R"("quest_type": "Drink Collection", "target": "red", "quantity": 10)",
         {{17, "red", "Drink Collection", 8}, {17, "red", "Drink Collection", 5}},
         "10/10",
         true},
        {R"("quest_type": "Complete Level Type", "target": "any", "quantity": 3)",
         {{17, "dig", "Complete Level Type", 1}, {17, "world_1", "World", 1}},
         "1/3",
         false},
        {R"("quest_type": "Ad", "target": "video", "quantity": 1)", {{17, "ad", "Ad", 1}}, "1/1", true},
        {R"("quest_type": "Create", "target": "rainbow", "quantity": 2, "forEvent": true)",
         {{17, "rainbow", "Create", 5}},
         "2/2",
         false},
        {R"("quest_type": "Tries", "target": "first", "quantity": 5, "progression": true)",
         {{16, "first", "Tries", 1}, {17, "first", "Tries", 1}},
         "1/5",
         false},
        {R"("quest_type": "Complete Level Type", "target": "any", "quantity": 5, "eoc": true)",
         {{17, "dig", "Complete Level Type", 1}},
         "0/5",
         false},
        {R"("quest_type": "World", "episode_num": 1, "min_level": 5, "quantity": 2)",
         {{4, "world_1", "World", 1},
          {5, "world_1", "World", 1},
          {21, "world_1", "World", 1},
          {6, "dig", "Complete Level Type", 1}},
         "1/2",
         false},
        {R"("quest_type": "Heist", "target": "vault", "quantity": 5)",
         {{1, "vault", "Heist", 2},
          {1, "vault", "Heist", 3},
          {1, "vault", "Heist", 2},
          {1, "plays", "Heist", 1}},
         "3/5",
         false},
        {R"("quest_type": "Snapshot", "target": "stickerPack")",
         {{1, "stickerPack", "Snapshot", 1}, {1, "stickerPack", "Album", 1}},
         "1/1000000",
         false},
        {R"("quest_type": "Currency", "target": "coins", "method": "spend", "quantity": 90)",
         {{1, "coins", "Currency", -30}, {1, "coins", "Currency", 50}, {1, "uranium", "Currency", -5}},
         "30/90",
         false},
        {R"("quest_type": "Currency", "target": "stars", "method": "add", "quantity": 9)",
         {{1, "stars", "Currency", 3}, {1, "stars", "Currency", -2}, {1, "stars", "Star Collection", 3}},
         "3/9",
         false},
        {R"("quest_type": "Stickers", "target": "Stickers", "quantity": 1, "forEvent": true)",
         {{1, "Stickers", "Stickers", 1}},
         "1/1",
         true},
        {R"("quest_type": "Item Usage", "target": "inGameBoosters", "quantity": 2)",
         {{17, "preGameBoosters", "Item Usage", 1},
          {17, "inGameBoosters", "Item Usage", 3},
          {17, "inGameBoosters", "Item Usage", 1}},
         "3/2",
         true},
    };
    for (const auto& [quest, reports, progress, complete] : cases) {
        // The second requirement gets no reports, only the quest and the saved data, so whatever
        // progress and completion depend on must survive saving.
        Requirement counted = requirementOf(quest), restored = requirementOf(quest);
        for (const QuestTracker& report : reports) counted.update(report);
        restored.loadFromSave(counted.saveData());
        for (const Requirement& requirement : {counted, restored}) {
            EXPECT_EQ(requirement.progressString(), progress) << quest;
            EXPECT_EQ(requirement.isComplete(), complete) << quest;
        }
    }
}

TEST_F(Requirements, add_their_bonus_only_while_a_boost_runs) {
    // The last two numbers are the amount reported and what it is worth under a boost. 1.5 times 3
    // is 4.5 and must give 5, yet 1.1 times 100, a hair above 110 in floating point, must not
    // become 111. With a threshold of 10, a report of 25 earns 2.5 bonuses, counted as 3.
    const std::tuple<const char*, double, int, int> cases[] = {{"multiplier", 1.5, 3, 5},
                                                               {"multiplier", 1.1, 100, 110},
                                                               {"fixed", 2, 3, 5},
                                                               {"perScore", 1, 25, 28},
                                                               {"none", 9, 3, 3}};
    for (const auto& [type, bonus, reported, counted] : cases) {
        // The quantity of 999 lies far above the largest sum here, 100 + 110, so reaching the goal
        // can't cut a count short.
        Requirement score = *RequirementFactory::createRequirement({.quest_type = "Score Type",
                                                                    .target = "score",
                                                                    .quantity = 999,
                                                                    .boosterBonusType = type,
                                                                    .boosterBonusAmount = bonus,
                                                                    .boosterBonusThreshold = 10});
        // Reported before the boost starts, so it adds the bare amount; the same report after it
        // adds the boosted one. In the first row that is 3 + 5 = 8.
        score.update({17, "score", "Score Type", reported});
        score.isBoostActive = true;
        score.update({17, "score", "Score Type", reported});
        EXPECT_EQ(score.count(), reported + counted) << type;

        score.setCount(0);
        QuestTracker part{17, "score", "Score Type", 1};
        // The same amount in steps of one, with before telling how much came earlier. The bonus
        // has to follow the running total: rounding 1.5 up for each of three parts would give 6
        // instead of 5, and a fixed bonus of 2 paid per part would give 9 instead of 5.
        for (; part.before < reported; ++part.before) score.update(part);
        EXPECT_EQ(score.count(), counted) << type << ", in parts";
    }
}

TEST_F(Requirements, triple_fruit_for_a_first_try_but_not_for_a_replay) {
    Requirement fruit =
        requirementOf(R"("quest_type": "Drink Collection", "target": "red", "quantity": 999)");
    const auto gainOfTen = [&] {
        // Starting from zero makes each result the gain of one report. The requirement itself is
        // kept throughout, so the attempt must be looked up at the time of the update.
        fruit.setCount(0);
        fruit.update({17, "red", "Drink Collection", 10});
        return fruit.count();
    };
    startAttempt(17, 1);
    EXPECT_EQ(gainOfTen(), 30);
    startAttempt(17, 2);
    EXPECT_EQ(gainOfTen(), 20);
    Singleton::user().setFirstWinAttemptRevamp(17, 2);  // the win is saved before the quests count it
    EXPECT_EQ(gainOfTen(), 20);
    startAttempt(17, 3);
    EXPECT_EQ(gainOfTen(), 10);
}

TEST_F(Requirements, give_a_contests_points_for_a_new_level_unless_it_was_lost_before) {
    Singleton::eventManager().activate(EventDef::from(
        parseJson(R"({"id": "pie", "type": "PVP", "collection": {"pointSystem": [10, 20]}})")));
    // The index counts from 0, so 1 picks the 20 of the two point values.
    UserEventProgressVO::edit("pie", [](UserEventProgressVO& progress) { progress.currentPointSystem = 1; });
    Requirement points = requirementOf(R"("quest_type": "First New Levels", "target": "any", "quantity": 1)");
    startAttempt(17, 1);
    // Level 16 is refused while the round is on 17; update returns whether the report counted.
    EXPECT_FALSE(points.update({16, "any", "First New Levels", 1}));
    EXPECT_TRUE(points.update({17, "any", "First New Levels", 1}));
    // The loss bars level 17 from then on but takes no points away, unlike a win streak, which
    // falls to 0.
    EXPECT_TRUE(points.failLevel());
    EXPECT_FALSE(points.update({17, "any", "First New Levels", 1}));
    // The reported 1 is replaced by the contest's 20, tripled for the first attempt. At 60 the
    // count is far past the quantity of 1, and the quest still stays open.
    EXPECT_EQ(points.count(), 20 * 3);
    EXPECT_FALSE(points.isComplete());
}

TEST_F(Requirements, multiply_on_an_events_old_level_by_the_tries_in_that_event) {
    BootstrapConfig::getLevelDictionary().find(17)->source = "jar";
    // The win at attempt 1 and the six overall attempts would both leave the amount unmultiplied.
    // The event's own 2 tries decide instead, so 4 becomes 8.
    Singleton::user().setFirstWinAttemptRevamp(17, 1);
    startAttempt(17, 6);
    UserEventProgressVO::edit("jar", [](UserEventProgressVO& progress) { progress.levelTries[17] = 2; });
    Requirement rockets = requirementOf(R"("quest_type": "Create", "target": "butterfly", "quantity": 99)");
    rockets.update({17, "butterfly", "Create", 4});
    EXPECT_EQ(rockets.count(), 8);
}

TEST_F(Requirements, count_in_the_bundle_that_holds_their_event_and_not_for_whoever_is_out_of_the_league) {
    EventDef bundle{.id = "cup", .type = "DRO"}, league{.id = "league", .type = "PVP", .subtype = "WL"};
    // The level comes from cup, not from jar, so a quest restricted to jar can count only through
    // this list. River is not in it and is refused.
    bundle.composite.emplace().eventsIds = {"jar"};
    league.pvp.emplace().user.emplace().weekendLeagueDisqualified = true;
    for (const EventDef& event : {bundle, league}) Singleton::eventManager().activate(event);
    BootstrapConfig::getLevelDictionary().find(17)->source = "cup";
    // The first row spells out std::pair so that the type of the list can be deduced; the bare
    // braces after it take that type.
    for (const auto& [quest, counts] : {std::pair(R"("miniMapRestricted": "jar")", true),
                                        {R"("miniMapRestricted": "river")", false},
                                        {R"("id": "weekendLeagueQuest")", false}})
        EXPECT_EQ(requirementOf(std::string(R"("quest_type": "Tries", )") + quest).isLevelValid(17), counts)
            << quest;
}

TEST_F(Requirements, go_by_the_map_that_the_player_is_on) {
    for (const char* event : {R"({"id": "river", "type": "LTM"})", R"({"id": "jar", "type": "CPE"})",
                              R"({"id": "market", "type": "ETT"})"})
        Singleton::eventManager().activate(EventDef::from(parseJson(event)));
    // A quest without limits counts on the jar map but not on river or on a level from market. One
    // with mapOnly needs both the map and the source empty, while miniMapRestricted is content if
    // either of them is its event.
    const std::tuple<const char*, const char*, const char*, bool> cases[] = {
        // In each row: the quest, the open map, the event of the level, and whether the level counts.
        {R"("id": "plain")", "jar", "", true},
        {R"("id": "plain")", "river", "", false},
        {R"("id": "plain")", "", "market", false},
        {R"("mapOnly": true)", "", "", true},
        {R"("mapOnly": true)", "jar", "", false},
        {R"("mapOnly": true)", "", "jar", false},
        {R"("miniMapRestricted": "jar")", "jar", "", true},
        {R"("miniMapRestricted": "jar")", "", "jar", true},
        {R"("miniMapRestricted": "jar")", "", "", false}};
    for (const auto& [quest, map, source, counts] : cases) {
        // Both the map and the source are written for every row, even when empty, so nothing is
        // left over from the row before.
        Singleton::sessionFlags().minimapCurrentFlow = map;
        BootstrapConfig::getLevelDictionary().find(17)->source = source;
        EXPECT_EQ(requirementOf(std::string(R"("quest_type": "Tries", )") + quest).isLevelValid(17), counts)
            << quest << " on " << map << " in " << source;

        Requirement streak = requirementOf(
            std::string(R"("quest_type": "Win Streak", "target": "winStreak", "quantity": 5, )") + quest);
        startAttempt(17, 1);
        // Three of five leaves the streak unfinished, and a reset can be told from an untouched
        // count. On river, where the plain quest doesn't count, the loss must leave the 3 alone.
        streak.setCount(3);
        streak.failLevel();
        EXPECT_EQ(streak.count(), counts ? 0 : 3) << "a loss counts where a win does";
    }
}

}  // namespace
