/*
 * Builds small level records for the special modes from boards drawn as text. Each function maps
 * its own letters to objects, draws its layers, and hands the board to levelOf, which adds what
 * the levels share. The mode's own settings are then set on the record that comes back.
 */
#include "support/ModeLevels.h"

#include "data/formats/Json.h"
#include "support/TestBoard.h"

namespace test {
namespace {

// Seven rows of seven squares, separated by slashes. levelOf gives the letter its meaning.
constexpr const char* ANY_FRUIT = "aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa";

// Maps 'a' for all boards, so callers map only their own letters. `goals` must be the text of a
// JSON array.
rt::Value levelOf(TestBoard& layout, std::string_view mode, const std::string& goals) {
    return layout.where('a', "match_object", "any")
        .randomRefill()
        .moves(40)
        .level()
        .set("numericId", 6)
        .set("mode", mode)
        .set("goals", rt::parseJson(goals));
}

rt::Value spawning(std::string_view type, double percent) {
    return rt::Value::array({rt::Value::object({{"type", type}, {"color", "any"}, {"percent", percent}})});
}

}  // namespace

rt::Value bossLevel(std::string_view boss, std::string_view attack) {
    TestBoard layout(ANY_FRUIT);
    layout.where('U', "controllable_tile", {}, "user")
        .where('B', "controllable_tile", {}, "boss")
        .where('S', "shield");
    // The shield in the second drawing lies on the middle square, which belongs to the boss in the
    // first.
    layout.tiles("......./.BBBBB./.BBBBB./UBBBBBU/.BBBBB./.BBBBB./.......")
        .tiles("......./......./......./...S.../......./......./.......");
    // The object is left open after "value", so that each round can add its own end: the first
    // becomes 22 with five moves to award, the second 24 with none.
    const std::string round = R"({"type": "boss", "object_type": "controllable_tile", "armature": ")" +
                              std::string(boss) + R"(", "value": )";
    return levelOf(layout, "boss_battle", "[" + round + R"(22, "moves_to_award": 5}, )" + round + "24}]")
        .set("breakerToApply", attack)
        .set("numberOfBreakers", attack == "scatter" ? 4 : 1)
        .set("movesToTrigger", 2);
}

rt::Value fireLevel() {
    TestBoard layout("aaaaaaa/aaaaaaa/aFaaaFa/aaaaaaa/aaaFaaa/aFaaaFa/aaaaaaa");
    layout.where('F', "fire");
    return levelOf(layout, "kitchen_fire",
                   R"([{"type": "fire", "object_type": "fire", "value": 1, "armature": "grumwald"}])")
        .set("spawn_table", spawning("extinguisher", 0.15));
}

rt::Value runnerLevel() {
    TestBoard layout(ANY_FRUIT);
    layout.where('G', "grease", {}, 0).where('K', "skidder", {}, "2x2");
    layout.tiles("......./.GGGGG./.GGGGG./.GGGGG./.GGGGG./.GGGGG./.......")
        .tiles("......./......./......./..K..../......./......./.......");
    // Left open in the same way: the two goals differ only in their value, 1 and then 2.
    const std::string goal =
        R"({"type": "krzd", "object_type": "skidder", "armature": "krzd_and_pimble", "moves_till_run": 3, "percent_to_flood": 60, "value": )";
    return levelOf(layout, "krzd", "[" + goal + "1}, " + goal + "2}]");
}

rt::Value pathLevel() {
    TestBoard layout("aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/aaaaaaa/CaaaaaE");
    layout.where('C', "path_character").where('E', "path_end").where('T', "path_chase", {}, "right");
    // The chase tiles cover the whole bottom row, from the character at its left end to the goal
    // at its right, which is why they point right.
    layout.tiles("......./......./......./......./......./......./TTTTTTT");
    return levelOf(
               layout, "path",
               R"([{"type": "path", "object_type": "path_end", "value": 1, "path_movement": "path_gems", "armature": "bibbo_path"}])")
        .set("spawn_table", spawning("path_gems", 0.2));
}

}  // namespace test
