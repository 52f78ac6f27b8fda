// The tools that tell designers which pieces of a level matter, and how alike two boards are.
#include "board/ai/AIBatch.h"
#include "support/TestBoard.h"
#include "support/levels/LevelPieces.h"
#include "support/levels/LevelRules.h"
#include "support/levels/LevelTrial.h"

namespace test {
namespace {

using namespace game;
using testing::ElementsAre;

// Everything on the board that is not plain fruit, and whatever covers a piece, such as a cage.
std::multiset<std::string> piecesOn(const rt::Value& level) {
    GameController game;
    game.loadLevel(LevelPlan::of(level, boardConfig()));
    std::multiset<std::string> pieces;
    for (int layer = 0; layer < GameObjectType::NUM_OF_LAYER; ++layer)
        for (const GameObject* piece : game.board().objects(layer)) {
            // Two separate questions, not alternatives: a caged rainbow counts as rainbow and as
            // timelock, while caged fruit leaves only the timelock.
            if (!piece->is(GameObjectType::MATCH_OBJECT)) pieces.emplace(piece->type().text());
            if (piece->hasModifier()) pieces.emplace(piece->getModifierType().text());
        }
    return pieces;
}

TEST(WithoutAKind, a_level_keeps_everything_else) {
    const auto texts = [](std::initializer_list<rt::Value> words) { return rt::Value::array(words); };
    const auto level =
        board("Cr?L/g_MM/RByo")
            .where('C', "crate", {}, 2)
            .whereRecord(
                'L',
                R"({"type": "match_object", "color": "red", "modifierType": "timelock", "modifierData": 3})")
            .where('M', "muffin", {}, 2)
            .whereRecord('R', R"({"type": "rainbow", "modifierType": "timelock", "modifierData": 3})")
            .where('B', "bomb_breaker", "red")
            .tiles("W.zz/..../....")
            .where('W', "thin_wall", {}, texts({"right"}))
            .where('z', "conveyor_belt", {}, "right")
            .tiles("..se/..../....")
            .where('s', "conveyor_belt_wrap_start", {}, 1)
            .where('e', "conveyor_belt_wrap_end", {}, 1)
            .goal("muffin", 2)
            .randomRefill()
            .level();
    const std::multiset<std::string> all = piecesOn(level);
    // gone lists what disappears together with a kind. A cage goes without its piece and a piece
    // without its cage, so taking away the rainbow leaves both timelocks. The belt takes its wrap
    // start and wrap end along, which is why these are no kinds of their own.
    const struct {
        const char* kind;
        std::vector<const char*> gone;
    } CASES[]{
        {"crate", {"crate"}},
        {"timelock", {"timelock", "timelock"}},
        {"rainbow", {"rainbow"}},
        {"bomb_breaker", {"bomb_breaker"}},
        {"thin_wall", {"thin_wall"}},
        {"conveyor_belt",
         {"conveyor_belt", "conveyor_belt", "conveyor_belt_wrap_start", "conveyor_belt_wrap_end"}},
    };
    std::set<std::string> kinds;
    for (const auto& [kind, gone] : CASES) {
        std::multiset<std::string> rest = all;
        // Erasing by iterator takes out one copy, where erasing by name would take out all of
        // them; that is why conveyor_belt is listed twice. A name in gone has to be on the board,
        // because erasing end() is undefined.
        for (const char* piece : gone) rest.erase(rest.find(piece));
        EXPECT_EQ(piecesOn(withoutKind(level, kind)), rest) << kind;
        kinds.insert(kind);
    }
    EXPECT_EQ(kindsToMiss(level), kinds) << "all but the muffins, which are ordered";
}

TEST(WithoutAKind, nothing_of_it_is_spawned_and_fruit_still_comes_where_a_portal_was) {
    const auto level = board("r#g/g#b/b#r")
                           .tiles("..O/.../I..")
                           .where('I', "portal_inlet", {}, 1)
                           .where('O', "portal_outlet", {}, 1)
                           .tiles("S../.../...")
                           .where('S', "spawner")
                           .set("spawn_table", R"([{"type": "muffin", "percent": 0.5}])")
                           .level();
    // The muffin counts as a kind although it is only in spawn_table, and the two ends of the
    // portal count as one. The spawner is not among them.
    EXPECT_THAT(kindsToMiss(level), ElementsAre("muffin", "portal"));
    EXPECT_THAT(withoutKind(level, "muffin")["spawn_table"].elements(), testing::IsEmpty());
    // The level has one spawner of its own; the second one takes the place of the outlet, so that
    // fruit keeps coming there. The three bricks are the # cells, and the multiset yields the
    // names in alphabetical order.
    EXPECT_THAT(piecesOn(withoutKind(level, "portal")),
                ElementsAre("invisible_brick", "invisible_brick", "invisible_brick", "spawner", "spawner"));
}

TEST(ATrial, tells_what_blocks_the_way_from_what_only_looks_good) {
    const auto level = board("aaaaa/aaaaa/CCCCC/CCCCC/aaaaa")
                           .where('a', "match_object", "any")
                           .where('C', "crate", {}, 2)
                           .tiles("...../D...D/...../...../.....")
                           .where('D', "disco_square")
                           .tiles("W..../...../...../...../.....")
                           .where('W', "thin_wall", {}, rt::Value::array({"right"}))
                           .randomRefill()
                           .goal("match_object", 8, "red")
                           .moves(20)
                           .level();
    // Many games let chance average out, since the checks below rest on results of play. The
    // crates fill two of the five rows, while the wall closes a single edge in a corner.
    const LevelTrial trial = LevelTrial::of(level, boardConfig(), {.games = 500});
    EXPECT_TRUE(trial.withoutKinds.at("crate").missed);
    EXPECT_FALSE(trial.withoutKinds.at("thin_wall").missed);
    EXPECT_TRUE(trial.withoutKinds.at("disco_square").inert);
    EXPECT_LT(trial.careful.movesAWinTakes(), trial.random.movesAWinTakes());
}

TEST(TwoBoards, are_alike_by_their_outline_and_the_places_of_their_pieces) {
    const auto shapeOf = [](const char* picture) {
        return LevelShape::of(board(picture).where('C', "crate").where('M', "muffin").level());
    };
    const LevelShape cross = shapeOf("_r_/CrC/_r_");
    // The four arms of the cross count, its centre cell does not.
    EXPECT_THAT(cross.teeth(), ElementsAre(Cell{0, 1}, Cell{1, 0}, Cell{1, 2}, Cell{2, 1}));
    // pieces is a percentage that goes by places alone: muffins where the crates were still give
    // 100, and one crate out of two gives 50. cells counts differences in the outline, so two
    // added corners give 2. The last picture is the cross moved one column to the right, which
    // must change neither number.
    const struct {
        const char* picture;
        int cells, pieces;
    } CASES[]{
        {"_r_/MrM/_r_", 0, 100}, {"_r_/Crr/_r_", 0, 50}, {"rr_/CrC/_rr", 2, 100}, {"__r_/_CrC/__r_", 0, 100}};
    for (const auto& [picture, cells, pieces] : CASES) {
        const Likeness likeness = Likeness::of(cross, shapeOf(picture));
        EXPECT_EQ(likeness.cells, cells) << picture;
        EXPECT_EQ(likeness.pieces, pieces) << picture;
    }
}

TEST(AKind, is_forgotten_when_it_stays_away_for_more_than_25_levels) {
    const auto crate = board("C").where('C', "crate").randomRefill().level();
    const auto muffin = board("M").where('M', "muffin").randomRefill().level();
    // The distance is taken between level numbers, not between places in the list. The crate is
    // away from 150 to 176, which is 26 and too long; the muffin from 175 to 200, which is 25 and
    // just allowed.
    const std::vector<LevelFault> faults =
        forgottenKinds({{150, crate}, {151, muffin}, {175, muffin}, {176, crate}, {200, muffin}});
    ASSERT_EQ(faults.size(), 1);
    EXPECT_EQ(faults[0].name, "crate");
}

}  // namespace
}  // namespace test
