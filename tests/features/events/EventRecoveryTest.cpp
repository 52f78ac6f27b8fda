/*
 * Merges three copies of one event's progress and checks the outcome field by field; the third
 * copy holds the state that the other two are compared with.
 */
#include "data/formats/Json.h"
#include "features/events/UserEventProgressVO.h"
#include "services/player/StateRecovery.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

UserEventProgressVO pieOf(const char* own, const char* offered, const char* common) {
    const auto copyOf = [](const char* pie) {
        return rt::Value::object().set({"events", "pie"}, rt::parseJson(pie));
    };
    return UserEventProgressVO::from(
        StateRecovery::merge({copyOf(own), copyOf(offered), copyOf(common)})["events"]["pie"]);
}

TEST(EventRecovery, goes_on_from_the_further_copy_and_owes_no_prize_that_either_has_paid) {
    const UserEventProgressVO pie = pieOf(
        R"({"currentProgress": 5, "keys": 4, "claimedGoals": ["a"], "prizes": {"b": 1, "c": 2}})",
        R"({"currentProgress": 4, "keys": 9, "levelIdPlayed": 7, "claimedGoals": ["a", "b"], "prizes": {"d": 3}})",
        R"({"keys": 6})");
    EXPECT_EQ(pie.currentProgress, 5);
    // Both copies' changes count from the common 6: one is down by 2, the other up by 3, so 6 - 2
    // + 3 = 7.
    EXPECT_EQ(pie.keys, 7);
    EXPECT_EQ(pie.levelIdPlayed, -1);
    EXPECT_THAT(pie.claimedGoals, ElementsAre("a", "b"));
    // Prize b is dropped because the offered copy has already claimed it.
    EXPECT_EQ(rt::writeRecord(pie.prizes), rt::parseJson(R"({"d": 3, "c": 2})"));
}

}  // namespace
