/*
 * Asks the clan rules what a given player may do and compares the answer with one expected
 * refusal, or NONE. A table holds the questions; each is put to the same fixed clan at time 100,
 * with only the join permission varying from row to row. A second test builds tiny clans of its
 * own for the cases in which a leader may leave.
 */
#include "data/ClanRules.h"
#include "data/formats/Json.h"

#include <gtest/gtest.h>

using rt::ClanRules, rt::Value;
using enum rt::ClanRefusal;
using namespace rt::JoinPermission;
using namespace rt::Rank;

namespace {

// A lower rank number stands higher, and the recruit's entry carries no rank at all. The ban ends
// lie around the time of 100 that the table test passes in. At 101 the exile is still kept out; at
// 100 "today" may join and yet can be unbanned; at 99 "free" counts as not banned. "vague" has no
// end: he may join, and unbanning him is still allowed.
constexpr const char* CLAN = R"({
    "players": {"leader": {"rank": 0}, "master": {"rank": 1}, "admin": {"rank": 2}, "admin2": {"rank": 2},
                "member": {"rank": 3}, "recruit": {}},
    "pending": {"asks": {"requestedAt": 1}, "guest": {"invitedAt": 1}, "both": {"requestedAt": 1, "invitedAt": 1}},
    "banned": {"exile": {"bannedTo": 101}, "today": {"bannedTo": 100}, "free": {"bannedTo": 99}, "vague": {}}})";

struct Case {
    const char* self;
    // A plain function pointer, so the lambdas in the table must capture nothing; that also lets
    // the whole table be constexpr.
    rt::ClanRefusal (*ask)(const ClanRules&);
    rt::ClanRefusal expected;
    // Matters to the same question: "asks" may not join a PROTECTED clan a second time, but walks
    // straight into a PUBLIC one. Rows that leave it out get PROTECTED.
    int joinPermission = PROTECTED;
};

// Some rows break two rules at once and so fix which one is reported. "new" accepting somebody in
// a PUBLIC clan hears NOT_CONNECTED, although an admin who does the same hears
// INVALID_JOIN_PERMISSION. An admin who wants to make admin2 a master hears NOT_ALLOWED because of
// whom he picked, while for a member he hears NOT_AUTHORIZED because of the rank he would give.
constexpr Case CASES[] = {
    {"member", [](const ClanRules& rules) { return rules.join(); }, ALREADY_CONNECTED},
    {"exile", [](const ClanRules& rules) { return rules.join(); }, ALREADY_BANNED, PUBLIC},
    {"today", [](const ClanRules& rules) { return rules.join(); }, NONE, PUBLIC},
    {"vague", [](const ClanRules& rules) { return rules.join(); }, NONE, PUBLIC},
    {"asks", [](const ClanRules& rules) { return rules.join(); }, ALREADY_REQUESTED},
    {"asks", [](const ClanRules& rules) { return rules.join(); }, NONE, PUBLIC},
    {"both", [](const ClanRules& rules) { return rules.join(); }, NONE},
    {"new", [](const ClanRules& rules) { return rules.join(); }, NOT_INVITED, PRIVATE},
    {"guest", [](const ClanRules& rules) { return rules.join(); }, NONE, PRIVATE},

    {"leader", [](const ClanRules& rules) { return rules.leave(); }, NOT_ALLOWED},
    {"master", [](const ClanRules& rules) { return rules.leave(); }, NONE},
    {"new", [](const ClanRules& rules) { return rules.leave(); }, NOT_CONNECTED},

    {"new", [](const ClanRules& rules) { return rules.accept("asks"); }, NOT_CONNECTED, PUBLIC},
    {"admin", [](const ClanRules& rules) { return rules.accept("asks"); }, INVALID_JOIN_PERMISSION, PUBLIC},
    {"member", [](const ClanRules& rules) { return rules.accept("asks"); }, NOT_AUTHORIZED},
    {"admin", [](const ClanRules& rules) { return rules.accept("guest"); }, NOT_REQUESTED},
    {"admin", [](const ClanRules& rules) { return rules.accept("asks"); }, NONE},
    {"admin", [](const ClanRules& rules) { return rules.decline("both"); }, ALREADY_INVITED},
    {"admin", [](const ClanRules& rules) { return rules.invite("exile"); }, ALREADY_BANNED},
    {"admin", [](const ClanRules& rules) { return rules.invite("guest"); }, ALREADY_INVITED},
    {"admin", [](const ClanRules& rules) { return rules.uninvite("asks"); }, NOT_INVITED},

    {"leader", [](const ClanRules& rules) { return rules.promote("admin", MEMBER); }, NOT_ALLOWED},
    {"admin", [](const ClanRules& rules) { return rules.promote("admin2", MASTER); }, NOT_ALLOWED},
    {"admin", [](const ClanRules& rules) { return rules.promote("member", MASTER); }, NOT_AUTHORIZED},
    {"admin", [](const ClanRules& rules) { return rules.promote("recruit", ADMIN); }, NONE},
    {"member", [](const ClanRules& rules) { return rules.promote("recruit", MEMBER); }, NOT_AUTHORIZED},
    {"master", [](const ClanRules& rules) { return rules.demote("admin", MASTER); }, NOT_ALLOWED},
    {"master", [](const ClanRules& rules) { return rules.demote("leader", ADMIN); }, NOT_ALLOWED},
    {"leader", [](const ClanRules& rules) { return rules.demote("leader", MEMBER); }, NOT_ALLOWED},
    {"member", [](const ClanRules& rules) { return rules.demote("member", RECRUIT); }, NOT_AUTHORIZED},
    {"master", [](const ClanRules& rules) { return rules.demote("master", RECRUIT); }, NONE},

    {"member", [](const ClanRules& rules) { return rules.kick("recruit"); }, NOT_AUTHORIZED},
    {"admin", [](const ClanRules& rules) { return rules.kick("admin2"); }, NOT_ALLOWED},
    {"admin", [](const ClanRules& rules) { return rules.kick("guest"); }, NOT_CONNECTED},
    {"admin", [](const ClanRules& rules) { return rules.ban("recruit"); }, NOT_AUTHORIZED},
    {"master", [](const ClanRules& rules) { return rules.ban("leader"); }, NOT_ALLOWED},
    {"master", [](const ClanRules& rules) { return rules.ban("exile"); }, ALREADY_BANNED},
    {"master", [](const ClanRules& rules) { return rules.ban("free"); }, NONE},
    {"master", [](const ClanRules& rules) { return rules.unban("free"); }, NOT_BANNED},
    {"master", [](const ClanRules& rules) { return rules.unban("vague"); }, NONE},
    {"master", [](const ClanRules& rules) { return rules.unban("today"); }, NONE},

    {"recruit", [](const ClanRules& rules) { return rules.update("recruit"); }, NONE},
    {"admin", [](const ClanRules& rules) { return rules.update("admin2"); }, NOT_ALLOWED},
    {"member", [](const ClanRules& rules) { return rules.change(Value::object()); }, NOT_AUTHORIZED},
    {"leader", [](const ClanRules& rules) { return rules.change(Value().set("data", 1)); }, NOT_ALLOWED},
};

}  // namespace

TEST(ClanRules, name_the_first_reason_against) {
    Value clan = rt::parseJson(CLAN);
    for (const Case& row : CASES) {
        // Set anew for each row, since the clan is shared and would otherwise keep the permission
        // of the row before.
        clan.set("joinPermission", row.joinPermission);
        // The braces build the rules from clan, asking player and time. The row must be a
        // reference into CASES, because the message gets its index, counted from 0, by subtracting
        // pointers.
        EXPECT_EQ(row.ask({clan, row.self, 100}), row.expected) << "row " << &row - CASES;
    }
}

// In the table the leader may not leave, as others would stay behind without one. Here he is
// either alone or has a second player of rank 0 next to him, and both clans let him go.
TEST(ClanRules, the_last_player_may_leave_and_a_leader_who_has_another_beside) {
    for (const char* players : {R"({"a": {"rank": 0}})", R"({"a": {"rank": 0}, "b": {"rank": 0}})"})
        EXPECT_EQ(ClanRules(Value().set("players", rt::parseJson(players)), "a", 0).leave(), NONE);
}
