/*
 * Covers how event definitions and progress records are read from JSON values and what they make
 * of incomplete or damaged ones. Definitions are merged: `from` builds one, and a further
 * `fromJSONObject` adds to it. Progress is kept apart from the definition, in the user's record
 * under the event's id, so the tests change it through `UserEventProgressVO::edit` and ask the
 * unchanged definition again.
 */
#include "features/events/EventDef.h"

#include "data/formats/Json.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "support/Services.h"

using namespace game;
using rt::parseJson;

namespace {

struct Events : testing::Test {
    test::Services services;

    // Joins name and amount in stored order, each pair followed by a space, so one comparison
    // checks content, order and number of the rewards.
    static std::string listed(const EventGoalDef& goal) {
        std::string all;
        for (const RewardDef& reward : goal.rewards)
            all += reward.name + rt::numberToText(reward.amount) + " ";
        return all;
    }
};

TEST_F(Events, what_is_false_zero_or_empty_in_an_entry_changes_nothing) {
    EventDef event = EventDef::from(parseJson(R"({"id": "fair", "enabled": true, "countsWinstreak": false,
        "minLevel": 0, "startTime": 100, "endTime": 500, "stopRepeat": false, "levelFiles": ["river"]})"));
    EXPECT_TRUE(event.countsWinstreak && event.isRepeatable);
    EXPECT_EQ(event.minLevel, -1);
    // 500 - 100: the interval is derived from the two times, as the entry gives none.
    EXPECT_EQ(event.intervalTime, 400);

    event.fromJSONObject(parseJson(R"({"enabled": false, "levelFiles": [], "cooldownTime": 300})"));
    EXPECT_TRUE(event.enabled && !event.isRepeatable);
    EXPECT_EQ(event.levelFiles.size(), 1u);
    // The cooldown includes its first moment, 300, and ends before `endTime`, 500.
    EXPECT_TRUE(!event.isInCooldown(299) && event.isInCooldown(300) && !event.isInCooldown(500));
}

TEST_F(Events, a_goal_merges_its_rewards_and_draws_from_the_pool) {
    const rt::Value entry = parseJson(R"({"amount": 0, "rewards": [{"type": "pool_item"},
        {"name": "coins", "amount": 100}, {"name": "unheard_of"}, {"name": "coins", "amount": 250}, {"type": "pool_item"}]})");
    // The second "coins" entry replaces the first, so the amount is 250 and not 350. The unknown
    // name is dropped, and so are the pool items, as no pool is given.
    EXPECT_EQ(listed(EventGoalDef::from(entry)), "coins250 ");
    EXPECT_EQ(EventGoalDef::from(entry).amount, 0);

    std::vector pool{parseJson(R"({"name": "rainbow", "amount": 1})"),
                     parseJson(R"({"name": "butterfly", "amount": 2})")};
    EXPECT_EQ(listed(EventGoalDef::from(entry, &pool)), "coins250 rainbow1 butterfly2 ");
    // The same pool no longer yields the rainbow, so what one goal draws has an effect on the
    // goals read after it.
    EXPECT_EQ(listed(EventGoalDef::from(entry, &pool)), "coins250 butterfly2 ");
}

TEST_F(Events, a_node_pays_once_it_is_completed_and_until_it_is_claimed) {
    const EventDef trail =
        EventDef::from(parseJson(R"({"id": "t", "type": "LTM", "minimap": {"goals": [{"id": "a"}]}})"));
    // Calls `progress()` anew each time, so the edits below show although `trail` itself is const.
    const auto isDue = [&trail] { return trail.goalConditionMet(*trail.getGoal("a"), trail.progress()); };
    EXPECT_FALSE(isDue());
    UserEventProgressVO::edit("t", [](auto& progress) { progress.completedGoals.push_back("a"); });
    EXPECT_TRUE(isDue() && trail.hasUnclaimedRewards());
    UserEventProgressVO::edit("t", [](auto& progress) { progress.claimedGoals.push_back("a"); });
    EXPECT_FALSE(isDue() || trail.hasUnclaimedRewards());
}

TEST_F(Events, damaged_progress_is_repaired_and_written_whole) {
    // Built by hand because JSON text has no way to write NAN. The list and the number further
    // down have values of the wrong kind, while `keys` is sound and has to survive.
    Singleton::user().setEventProgress(rt::Value::object({{"id", "e"},
                                                          {"pvpScore", NAN},
                                                          {"territoryTime", NAN},
                                                          {"completedGoals", 7},
                                                          {"pvpUpdatedFakeUsers", "soon"},
                                                          {"keys", 4}}));
    UserEventProgressVO::edit("e", &UserEventProgressVO::checkForCorruptData);
    const rt::Value stored = Singleton::user().getEventProgress("e");
    // Six fields went in, but the stored record has as many as a default one: missing fields are
    // written out too.
    EXPECT_EQ(stored.size(), rt::writeRecord(UserEventProgressVO()).size());
    const rt::Value expected = parseJson(R"({"pvpScore": 1, "territoryTime": 0, "completedGoals": [],
        "pvpUpdatedFakeUsers": -1, "keys": 4, "wonLastLevel": true, "questIndex": -1})");
    for (const auto& [name, value] : expected.members()) EXPECT_EQ(stored[name], value) << name;
}

}  // namespace
