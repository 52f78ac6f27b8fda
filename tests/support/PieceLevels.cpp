/*
 * Turns small text drawings into level data for tests. A sketch holds a drawing of the pieces,
 * further drawings of the tiles and a legend that gives each special letter a record. levelOf pads
 * the drawings to a full board, hands them to a TestBoard together with the legend, and returns
 * the level that the board builds. The busiest board follows the same path, but it is drawn in
 * full and so skips the padding.
 */
#include "support/PieceLevels.h"

#include "support/TestBoard.h"

namespace test {
namespace {

// The three middle rows of a board of seven by six, drawn as for a TestBoard. In `pieces`, '.' is any fruit.
struct Sketch {
    // Becomes the key in the map that pieceLevels returns, so two sketches in the table must not
    // share a name.
    const char* name;
    const char* pieces;
    // Each string is one more drawing over the same cells. A cell has room for one character per
    // drawing, so tiles that share a cell need separate strings. In "belts", the E and S of the
    // second string lie on the two ends of the top belt from the first.
    std::vector<const char*> tiles;
    std::map<char, const char*> legend;  // the members of an entry of object_db
    // JSON text for the level's own "data" list, which holds settings that pieces refer to by
    // number. In "spinach_cannon", the piece with "data": 1 belongs to the entry with "id": 1.
    const char* data = "[]";
    // One letter for each fruit colour that may fall in as a refill. The two sketches with a
    // color_pie_5 use five letters instead of four.
    const char* colors = "rgby";
};

// Every row needs seven characters and every drawing three rows, because wholeBoard adds only the
// missing rows. A letter has one meaning throughout a sketch, in pieces and tiles alike, but may
// mean something else in the next sketch. Tiles that work as a pair share a number: in "belts",
// the spring J in column 1 and its target T in column 5, counted from 0, both have "data": 1.
// Larger pieces are drawn cell by cell: in "blocks", D with 5 and three d with 0 make one donut of
// two by two.
const Sketch SKETCHES[]{
    {"modifiers",
     ".C...c./..S.K../.o.F.D.",
     {},
     {{'C', R"("type": "match_object", "modifierType": "timelock", "modifierData": 3)"},
      {'c', R"("type": "match_object", "modifierType": "timelock", "modifierData": 8)"},
      {'S', R"("type": "match_object", "modifierType": "spinach")"},
      {'K', R"("type": "match_object", "modifierType": "chocolate_modifier")"},
      {'o', R"("type": "match_object", "modifierType": "cryo_chamber", "modifierData": "open")"},
      {'F', R"("type": "butterfly", "modifierType": "cryo_chamber", "modifierData": "closed")"},
      {'D', R"("type": "rainbow_double")"}}},
    {"snails",
     "......_/.S...s./...H...",
     {"......N/......./.......", "...X.../......./Z.....Z"},
     {{'S', R"("type": "snail_shell", "color": "any", "data": 3)"},
      {'s', R"("type": "snail_shell", "color": "purple", "data": 2)"},
      {'H', R"("type": "snail_head")"},
      {'N',
       R"("type": "snail_shell_spawner", "color": "red", "data": {"turnsToSpawn": 2, "maxSnailAmount": [4]})"},
      {'X', R"("type": "snail_blocker")"},
      {'Z', R"("type": "snail_spawn_blocker")"}}},
    {"belts",
     "......./......./.......",
     {">>>>>>>/......./.J<<<<.", "E.....S/......./.....T."},
     {{'>', R"("type": "conveyor_belt", "data": "right")"},
      {'<', R"("type": "conveyor_belt", "data": "left")"},
      {'J', R"("type": "spring", "data": 1)"},
      {'T', R"("type": "spring_target", "data": 1)"},
      {'S', R"("type": "conveyor_belt_wrap_start", "data": 1)"},
      {'E', R"("type": "conveyor_belt_wrap_end", "data": 1)"}}},
    {"vines_and_walls",
     "......./..P..../.......",
     {"..abc.W/.....w./......."},
     {{'P', R"("type": "pumpkin", "color": "green")"},
      {'a', R"("type": "vine_path", "color": "green", "data": {"index": 0, "direction": ["bottom"]})"},
      {'b',
       R"("type": "vine_path", "color": "green", "data": {"index": 1, "direction": ["bottom", "right"]})"},
      {'c', R"("type": "vine_path", "color": "green", "data": {"index": 2, "direction": ["top"]})"},
      {'W', R"("type": "thin_wall", "data": ["left"])"},
      {'w', R"("type": "thin_wall", "data": ["top", "left"])"}}},
    {"spinners",
     "......./......./.......",
     {"S...s../......./......."},
     {{'S', R"("type": "object_spinner", "data": {"index": "3x3"})"},
      {'s', R"("type": "object_spinner", "data": {"index": "2x2", "direction": ["counter_clockwise"]})"}}},
    {"floors",
     "......./......./.......",
     {"1.c.m.2/ddddddd/2.C...1"},
     {{'1', R"("type": "piece_swapper", "data": 1)"},
      {'2', R"("type": "piece_swapper", "data": 2)"},
      {'c', R"("type": "color_changer", "color": "red")"},
      {'C', R"("type": "color_changer", "color": "blue")"},
      {'m', R"("type": "match_doubler")"},
      {'d', R"("type": "disco_square")"}}},
    {"trans_machine",
     "......./...M.../.......",
     {"3....../......./.....1."},
     {{'M',
       R"("type": "trans_machine", "data": {"fireMolecule": 2, "startTransMachineAt": 1, "moleculesToSpawn": 2,
            "gameObjectData": [{"gameObject": {"selectedItem": "rainbow"}, "itemScore": {"text": "100"}},
                               {"gameObject": {"selectedItem": "muffin"}, "itemScore": {"text": "100"}}]})"},
      {'3', R"("type": "trans_machine_molecule", "data": 3)"},
      {'1', R"("type": "trans_machine_molecule", "data": 1)"}}},
    {"spinach_cannon",
     "......./C....../.......",
     {},
     {{'C', R"("type": "spinach_cannon", "data": 1)"}},
     R"([{"type": "spinach_cannon", "id": 1, "turns_to_shoot": 3, "splats_per_shot": 2, "spawn_bomb": true}])"},
    {"cherry_bomb", "......./..B.B../.......", {}, {{'B', R"("type": "cherry_bomb", "data": 0)"}}},
    {"surprise_box",
     "......./.S.s.P./.......",
     {},
     {{'S', R"("type": "surprise_box", "data": 1)"},
      {'s', R"("type": "surprise_box", "data": 2)"},
      {'P', R"("type": "prize_box")"}},
     R"([{"type": "surprise_box", "id": 1, "objects": [{"type": "rainbow"}]},
         {"type": "surprise_box", "id": 2, "layer": 0, "objects": [{"type": "bomb_breaker"}]}])"},
    {"splasher",
     "......./.S.s.S./.......",
     {},
     {{'S', R"("type": "splasher", "color": "purple")"}, {'s', R"("type": "splasher", "color": "red")"}}},
    {"color_pie", "......./...P.../.......", {}, {{'P', R"("type": "color_pie_5")"}}, "[]", "rgbyo"},
    {"blocks",
     "......./Dd...Bb/dd...bb",
     {},
     {{'D', R"("type": "donut", "data": 5)"},
      {'d', R"("type": "donut", "data": 0)"},
      {'B', R"("type": "brownie_plate", "data": 8)"},
      {'b', R"("type": "brownie_plate", "data": 0)"}}},
    {"buried",
     "......./......./.......",
     {"331122O/331122O/..2221O", "T.R.x.P/......./..r...."},
     {{'1', R"("type": "ice", "data": 0)"},
      {'2', R"("type": "ice", "data": 1)"},
      {'3', R"("type": "ice", "data": 2)"},
      {'O', R"("type": "obstruction")"},
      {'T', R"("type": "target", "data": "2x2")"},
      {'P', R"("type": "popsicle", "data": "1x2")"},
      {'R', R"("type": "rocket_pop", "color": "red", "data": {"index": "1x2", "direction": ["column"]})"},
      {'r', R"("type": "rocket_pop", "color": "green", "data": {"index": "2x1", "direction": ["row"]})"},
      {'x',
       R"("type": "rocket_pop_other", "color": "yellow", "data": {"index": "2x2", "direction": ["x"]})"}}},
    {"fountains",
     ".F...H./......./.G.T.C.",
     {},
     {{'F', R"("type": "fountain", "color": "blue")"},
      {'H', R"("type": "fountain_honey")"},
      {'G', R"("type": "fountain_path_gems", "color": "green")"},
      {'T', R"("type": "fountain_path_gems_target")"},
      {'C', R"("type": "chocolate_fountain")"}}},
    {"orchard",
     "D.O.N.F/.s.K.B./S..W..U",
     {"......./..1.2../......."},
     {{'D', R"("type": "dragon_fruit")"},
      {'O', R"("type": "blood_orange_slice")"},
      {'N', R"("type": "peanut")"},
      {'F', R"("type": "seed_fruit")"},
      {'s', R"("type": "seed")"},
      {'K', R"("type": "capsule")"},
      {'B', R"("type": "bee")"},
      {'S', R"("type": "sugar", "data": 2)"},
      {'W', R"("type": "cow")"},
      {'U', R"("type": "yogurt_cup")"},
      {'1', R"("type": "bush_blocker", "data": 0)"},
      {'2', R"("type": "bush_blocker", "data": 1)"}},
     "[]",
     "rgbo"},
    {"portals",
     "......./._____./.......",
     {"..I..../......./....O.."},
     {{'I', R"("type": "portal_inlet", "data": 1)"}, {'O', R"("type": "portal_outlet", "data": 1)"}}},
};

// A whole board of nine by eight.
const Sketch BUSIEST{
    "busiest",
    "........./.D.....F./........./M...P...C/........./.B.S.H.B./........./Qq.....c.",
    {"........./........./>>>>>>>>>/........./...s...../........./........./.........",
     "ddddddddd/ddddddddd/ddddddddd/ddddddddd/ddddddddd/ddddddddd/ddddddddd/ddddddddd",
     "........./iiiiiiiii/iiiiiiiii/.iii.iii./iiiiiiiii/iiiiiiiii/iiiiiiiii/iiiiiiiii",
     "........./........./........./..1...1../........./........./........./.........",
     "........./...w.w.../........./........./........./........./..w...w../........."},
    {{'D', R"("type": "rainbow_double")"},
     {'F', R"("type": "butterfly", "modifierType": "cryo_chamber", "modifierData": "closed")"},
     {'M', R"("type": "trans_machine", "data": {"fireMolecule": 1, "moleculesToSpawn": 3, "gameObjectData":
              [{"gameObject": {"selectedItem": "bomb_breaker"}, "itemScore": {"text": "100"}}]})"},
     {'P', R"("type": "color_pie_5")"},
     {'C', R"("type": "spinach_cannon")"},
     {'B', R"("type": "cherry_bomb", "data": 0)"},
     {'S', R"("type": "splasher", "color": "red")"},
     {'H', R"("type": "snail_head")"},
     {'Q', R"("type": "fountain", "color": "blue")"},
     {'q', R"("type": "ice_cube")"},
     {'c', R"("type": "match_object", "modifierType": "timelock", "modifierData": 8)"},
     {'>', R"("type": "conveyor_belt", "data": "right")"},
     {'s', R"("type": "object_spinner", "data": {"index": "3x3"})"},
     {'d', R"("type": "disco_square")"},
     {'i', R"("type": "ice", "data": 2)"},
     {'1', R"("type": "piece_swapper", "data": 1)"},
     {'w', R"("type": "thin_wall", "data": ["left"])"}},
    "[]",
    "rgbyo"};

// Adds one row above and two below, so three drawn rows become the six of the board. The first
// drawn row is therefore the second row of the level. The added dots become fruit in a drawing of
// pieces and stay empty in a drawing of tiles.
std::string wholeBoard(std::string_view middleRows) {
    return "......./" + std::string(middleRows) + "/......./.......";
}

// Only drawings of pieces go through here, since a dot among the tiles has to stay an empty cell.
// Slashes, legend letters and '_' are left as they are. The text is taken by value, so the sketch
// itself does not change.
std::string filledWithFruit(std::string pieces) {
    std::ranges::replace(pieces, '.', '?');
    return pieces;
}

// Gives the board everything in a sketch except its drawings. Both levelOf and busiestLevel use
// it, so their levels differ only in size, moves and content.
void explain(TestBoard& b, const Sketch& sketch) {
    // The goal is out of reach, so a level does not end early by being won. With 8 moves on 42
    // cells, 999 fruit would take about 125 a move.
    b.randomRefill(sketch.colors).set("data", sketch.data).goal("match_object", 999);
    // The legend holds only the members of each record, so the braces are added here.
    for (const auto& [letter, members] : sketch.legend)
        b.whereRecord(letter, "{" + std::string(members) + "}");
}

// Expects a sketch with three middle rows. A whole board such as BUSIEST would get three rows too
// many.
rt::Value levelOf(const Sketch& sketch) {
    TestBoard b(filledWithFruit(wholeBoard(sketch.pieces)));
    explain(b.moves(8), sketch);
    // Drawings are added in the order of the sketch. A sketch without tiles adds none.
    for (const char* tiles : sketch.tiles) b.tiles(wholeBoard(tiles));
    return b.level();
}

}  // namespace

// Builds every level anew on each call. The map sorts by name, so a loop over it does not follow
// the order of the table.
std::map<std::string, rt::Value> pieceLevels() {
    std::map<std::string, rt::Value> levels;
    for (const Sketch& sketch : SKETCHES) levels[sketch.name] = levelOf(sketch);
    return levels;
}

// Leaves tiles, legend, data and colors at their defaults. It goes through levelOf like the named
// levels, which makes it a fair baseline to compare them with.
rt::Value plainLevel() {
    return levelOf({"plain", "......./......./......."});
}

// Repeats the steps of levelOf without wholeBoard, because these drawings already have all eight
// rows of nine. It allows 20 moves instead of 8.
rt::Value busiestLevel() {
    TestBoard b(filledWithFruit(BUSIEST.pieces));
    explain(b.moves(20), BUSIEST);
    for (const char* tiles : BUSIEST.tiles) b.tiles(tiles);
    return b.level();
}

}  // namespace test
