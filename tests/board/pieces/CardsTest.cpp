// The cards before a level, and some lessons, tell the player what a piece does. Here each of their sentences
// is acted out with the pieces as they ship. Every new or changed sentence needs a board here.
#include "../Hits.h"
#include "features/tutorial/cards/CardKind.h"
#include "services/bus/GameCommand.h"
#include "support/ShippedLevels.h"

namespace test {
namespace {

using namespace game;

// The layer in which the boards below look for honey, and for peanut butter too. If the shipped
// honey moved to another layer, they would find nothing here.
constexpr int HONEY = 12;
// A set of letters for count(), not a picture: each one is looked for by itself. The rainbow '*'
// is not among them, so a board that expects one has to ask for it.
constexpr const char* SPECIAL = "-|@x^";

// Counts the cells whose letter is in `letters`, so "Pb" adds up the P and the b. It reads one
// layer at a time; what lies in another layer needs a call of its own.
int count(TestBoard& b, std::string_view letters, int layer = Layer::PIECES) {
    const std::string picture = b.picture(layer);
    return int(
        std::ranges::count_if(picture, [&](char found) { return letters.find(found) != letters.npos; }));
}

// Asks the pieces themselves instead of reading the picture, so it finds a modifier whatever
// letter its piece is drawn with.
int countUnder(ModifierType modifier, TestBoard& b) {
    return int(
        std::ranges::count_if(b->objects(), [&](auto* piece) { return piece->hasModifier(modifier); }));
}

// Reads the first goal and no other, so a board that uses this must name the goal it is about
// first.
int collected(TestBoard& b) {
    return b->goals[0].current;
}

bool isWon(TestBoard& b) {
    return b->matchManager().complete();
}

// The fruit is blue, which the boards rely on when they expect a 'b' once the cover is gone.
// `data` is pasted in as raw JSON: a number goes in as it is, but a text must bring its own
// quotes, as "closed" does for the door.
std::string fruitUnder(std::string_view modifier, std::string_view data,
                       std::string_view fruit = "match_object") {
    return R"({"type": ")" + std::string(fruit) + R"(", "color": "blue", "modifierType": ")" +
           std::string(modifier) + R"(", "modifierData": )" + std::string(data) + "}";
}

// The wall stands between its cell and the next one to the right. A 'w' at x = 2 therefore blocks
// a swap between x = 2 and x = 3.
std::string wallAtTheRight(std::string_view type, int index = 0) {
    return R"({"type": ")" + std::string(type) + R"(", "data": {"direction": ["right"], "index": )" +
           std::to_string(index) + "}}";
}

// Makes moves without a match: the two pieces at the top left change places.
TestBoard& wait(TestBoard& b, int moves = 1) {
    // Without this a swap that makes no match would not count as a move. The same two pieces
    // change places each time, so "op" reads "po" after an odd number of moves and "op" again
    // after an even one. The boards below expect exactly that.
    b->freeMove = true;
    while (moves-- > 0) b.swap(0, b->height() - 1, Right);
    // Has to be switched off again, or a later swap that should be refused would go through.
    b->freeMove = false;
    return b;
}

// ---- how many matches it takes ----

int matchesBeside(rt::Name type, int data = 0) {
    BesideAMatch b;
    b.where('P', type.text(), {}, data);
    return b.matchesUntilGone();
}

int matchesOn(rt::Name type, int data = 0) {
    BesideAMatch b;
    b.where('P', "invisible_brick").where('t', type.text(), {}, data).tiles("t.../....");
    // The layer comes from the configuration of the pieces, so one loop serves tiles, ice, honey
    // and grease alike, wherever each of them lies.
    const int layer = boardConfig()->anyDefinitionOf(type)->boardLayer;
    int matches = 0;
    // Looks at the cell of the 't'. The limit of 9 ends the loop for a tile that no match removes,
    // and the caller then sees a wrong number instead of a test that hangs.
    for (; b->getObject({0, 1}, layer) && matches < 9; ++matches) b.match();
    return matches;
}

// Ice lies over the piece's three cells. Only the ice in the middle has this `thickness`.
int matchesToFree(std::string_view type, int thickness = 0) {
    BesideAMatch b;
    b.where('P', "invisible_brick").where('T', type, {}, "3x1").tiles("T.../....").goal(type, 9);
    // The outer ice goes with the first match, so the middle decides: a thickness of 2 takes three
    // matches. The ice needs its own call of tiles(), because it shares its cells with the piece
    // put down before.
    b.where('i', "ice", {}, 0).where('I', "ice", {}, thickness).tiles("iIi./....");
    int matches = 0;
    // Watches the goal and not the ice, since the point is when the piece is handed over, not when
    // some of its cover is gone.
    for (; collected(b) == 0 && matches < 9; ++matches) b.match();
    return matches;
}

// A piece beside the match, with fruit at the right for it to throw things onto.
struct Thrower : BesideAMatch {
    // The '#' keeps the fruit at the right apart from the match. It has no three alike in a line,
    // and it holds no purple and no special piece, so what the tests count there afterwards was
    // thrown by the piece.
    explicit Thrower(std::string_view type, std::string_view color = {}, rt::Value data = {})
        : BesideAMatch("rrgr#bgby/_P__#ygyo") {
        where('P', type, color, data);
    }
};

// Makes one match in each colour beside the pie, and expects the last one to clear the board. After each
// match, `refill` brings the fruit for the next.
void fillPie(std::string_view type, std::string_view refill) {
    // The pie lies below the match, and the b at the far corner is out of reach of the matches.
    TestBoard b("rrgr##/P####b");
    b.where('P', type).refill(refill);
    // The fourth fruit of the row stays behind and completes the next colour. After the reds a g
    // is left; the refill "ggb" makes "ggbg", and the same swap lines up three greens. Three
    // letters thus pay for one more slice: 12 letters give four matches here, and the one after
    // the loop is the fifth.
    for (std::size_t slice = 1; slice <= refill.size() / 3; ++slice) b.swap(3, 1, Left);
    // Pie and corner fruit must both still be there before the last slice. If the pie went off too
    // early, this would catch it.
    EXPECT_EQ(count(b, "Pb"), 2);
    EXPECT_EQ(count(b.swap(3, 1, Left), "Pb"), 0);
}

// ---- the sentences ----

struct Promise {
    // Must equal the text in the game letter for letter, because it is the key by which the test
    // at the end finds it.
    const char* sentence;
    // A plain function pointer, so the lambdas cannot capture anything. Each builds its own
    // boards, and none depends on one that ran before.
    void (*keep)();
};
// A sentence may stand here once. The test strikes it off its list when it is met, so a second
// entry with the same words would be reported as no longer said.
const Promise PROMISES[]{
    {"Swap two fruits to line up three of a kind.", [] { board("rrgr").swap(3, 0, Left).becomes("~~~g"); }},
    {"Four in a line make an arrow. Match it to fire it!",
     [] {
         // The fruit comes up from below, and the arrow appears where it lands, pointing up and
         // down like the swap.
         board("rrgr/~~r~").swap(2, 0, Up).becomes("~~|~/~~g~");
         // The arrow counts as red here and completes the three. The b beyond the gap goes too,
         // which shows that the whole row was fired at and not just the match cleared.
         board("r-gr~b").swap(3, 0, Left).becomes("~~~~~~");
     }},
    {"A square of four makes a rocket. Match it with its own colour to fire it!",
     [] {
         board("rr~/rgr").swap(2, 0, Left).becomes("~~~/~^g");
         // The crate is cut off from the match by the '#', so nothing but the rocket can have
         // broken it. The g beside the match stays.
         board("r^gr#C").where('C', "crate", {}, 0).swap(3, 0, Left).becomes("~~~g#~");
     }},
    {"Five in an L make a bomb.", [] { board("r~~/r~~/grr/r~~").swap(0, 0, Up).becomes("~~~/~~~/@~~/g~~"); }},
    {"Five in a T make a cross blast!",
     [] { board("~r~/rgr/~r~/~r~").swap(1, 3, Down).becomes("~~~/~~~/~g~/~x~"); }},
    {"Five in a line make a rainbow. Swap it with any fruit!",
     [] {
         board("rrgrr/~~r~~").swap(2, 0, Up).becomes("~~*~~/~~g~~");
         // The b at the far end goes although it touches no other b: the rainbow takes the colour,
         // not a group.
         board("b*bgb").swap(1, 0, Right).becomes("~~~g~");
     }},
    {"Swap two special fruits with each other!",
     [] { board("bgy/-|o/pgr").swap(0, 1, Right).becomes("~~~/b~y/p~r"); }},
    {"Swap it with any fruit, and Orlo clears the whole board in one go!",
     [] { board("bgy/Rgo").where('R', "rainbow_double").swap(0, 0, Right).becomes("~~~/~~~"); }},
    {"Swap the magnet with a fruit, and it pulls in that whole colour.",
     [] { board("mb#b#g#b").swap(0, 0, Right).becomes("~~#~#g#~"); }},

    // ---- beside a match ----
    {"Three matches beside a crate break it.", [] { EXPECT_EQ(matchesBeside("crate", 2), 3); }},
    {"Each match beside a muffin takes a bite.", [] { EXPECT_EQ(matchesBeside("muffin", 2), 3); }},
    {"Iced muffins take one bite more. The icing goes first.",
     [] { EXPECT_EQ(matchesBeside("muffin", 3), 4); }},
    {"One match beside a lump breaks it. Sweet!", [] { EXPECT_EQ(matchesBeside("sugar", 0), 1); }},
    {"A pile like this takes two matches beside it.", [] { EXPECT_EQ(matchesBeside("sugar", 1), 2); }},
    {"The tallest sugar takes three matches, one for each tier.",
     [] { EXPECT_EQ(matchesBeside("sugar", 2), 3); }},
    {"Match beside the earth to dig for the gold.", [] { EXPECT_EQ(matchesBeside("collectible_dirt"), 1); }},
    {"My necklaces! Make a match beside each one, would you, dear?",
     [] { EXPECT_EQ(matchesBeside("collectable_vessa"), 1); }},
    {"A cube stops an arrow. Match beside it, and it melts into the same fruit.",
     [] {
         // The cube takes on the arrow's red, and the b behind it is untouched, so the arrow did
         // stop there.
         board("-~Cb").where('C', "ice_cube").hit(0, 0).becomes("~~rb");
         board("Crrgr").where('C', "ice_cube").swap(4, 0, Left).becomes("r~~~g");
     }},
    {"A capsule turns into the fruit that broke it. And you can swap it!",
     [] { board("Crrgr").where('C', "capsule").swap(4, 0, Left).becomes("r~~~g").swap(0, 0, Right); }},
    {"Every match beside a churn gives a bottle of milk.",
     [] {
         BesideAMatch b;
         b.where('P', "cow", {}, 2).goal("cow", 9);
         // Each match must add exactly one, and the churn must still be there for the next.
         for (int bottles = 1; bottles <= 4; ++bottles) EXPECT_EQ(collected(b.match()), bottles);
     }},
    {"Every match beside the plate takes one piece. Leave it empty!",
     [] {
         TestBoard b("rrgr/Dd##/dd##");
         // The match runs along both upper cells of the plate, yet the count falls by one, from 8
         // to 7. A piece of several cells is hit once per match.
         b.where('D', "brownie_plate", {}, 8).where('d', "brownie_plate", {}, 0).swap(3, 2, Left);
         EXPECT_EQ(b.at(0, 1).layerCount(), 7);
     }},
    {"Match each colour beside the pie. With the last slice it clears the board!",
     [] { fillPie("color_pie_5", "ggbbbyyyooor"); }},
    {"Six slices this time. Match every colour beside it. Hmph.",
     [] { fillPie("color_pie", "ggbbbyyyooopppr"); }},

    // ---- under a match ----
    {"Match on the pink tiles to clear them.", [] { EXPECT_EQ(matchesOn("clearable", 0), 1); }},
    {"Dark tiles take two matches.", [] { EXPECT_EQ(matchesOn("clearable", 1), 2); }},
    {"Match on the honey to scoop it up.", [] { EXPECT_EQ(matchesOn("honey"), 1); }},
    {"Thick ice takes two matches.", [] { EXPECT_EQ(matchesOn("ice", 1), 2); }},
    {"The darker the ice, the thicker it is. The darkest takes three matches!",
     [] { EXPECT_EQ(matchesOn("ice", 2), 3); }},
    {"Match on top of a cracker to crumble it. Thick ones take more matches.",
     [] {
         for (const int more : {0, 1, 2}) EXPECT_EQ(matchesOn("cracker", more), 1 + more);
     }},
    {"Somebody dropped the tin. Match on top of the biscuits to dig them out.",
     [] { EXPECT_EQ(matchesOn("biscuit_dirt"), 1); }},
    {"Match on top of the biscuits to collect them. Zelvin is counting.",
     [] { EXPECT_EQ(matchesOn("biscuit"), 1); }},
    {"Somebody left clutter in the works. Match on it to sweep it off.",
     [] { EXPECT_EQ(matchesOn("boss_obstacle"), 1); }},
    {"Bushes! Match the fruit inside to give them a trim.", [] { EXPECT_EQ(matchesOn("bush_blocker"), 1); }},
    {"Krzd hides under the grease. Match on it until all of him shows!",
     [] { EXPECT_EQ(matchesOn("grease"), 1); }},
    {"Match on the ice to free the suitcases below.", [] { EXPECT_EQ(matchesToFree("target"), 1); }},
    {"His cargo lies under the ice. Clear all the ice over a crate to lift it.",
     [] { EXPECT_EQ(matchesToFree("target", 1), 2); }},
    {"Lollies under the ice! Clear all the ice over one to serve it.",
     [] { EXPECT_EQ(matchesToFree("popsicle", 2), 3); }},
    {"Free a rocket from the ice, and it goes off along its length. Duck!",
     [] {
         TestBoard b("rrgr#b");
         // The rocket fills two cells, both under thin ice, and one match clears the two together.
         // It then fires along the row and takes the g and also the b behind the gap.
         b.whereRecord('R', R"({"type": "rocket_pop", "data": {"index": "2x1", "direction": ["row"]}})");
         b.where('i', "ice", {}, 0).tiles("ii....").tiles("R.....").swap(3, 0, Left).becomes("~~~~#~");
     }},
    {"Whatever you match on these tiles counts twice.",
     [] {
         TestBoard b("rrgr");
         // Three reds on doubled tiles make 6. The goal of 99 is far from full, so nothing is cut
         // off.
         b.where('d', "match_doubler").tiles("dddd").goal("match_object", 99, "red").swap(3, 0, Left);
         EXPECT_EQ(collected(b), 6);
     }},
    {"The floor lights up wherever you match. Can we light it all?",
     [] {
         TestBoard b("rrgr");
         b.where('d', "disco_square").tiles("dddd").goal("disco_square", 9).swap(3, 0, Left);
         EXPECT_EQ(collected(b), 3);
     }},

    // ---- in the way of a match ----
    {"You can't swap through a railing, but a match goes straight across.",
     [] {
         const std::string railing = wallAtTheRight("thin_wall");
         // The swap is refused and the row stays as it was. In the next board the fruit drops in
         // from above, and the three reds match although the railing stands between the second and
         // the third.
         board("rrgr").whereRecord('w', railing).tiles("..w.").swap(3, 0, Left).becomes("rrgr");
         board("~~r/rrg").whereRecord('w', railing).tiles(".../.w.").swap(2, 1, Down).becomes("~~~/~~g");
     }},
    {"No swapping through a vine. A match across it cuts it, but it grows back!",
     [] {
         board("rrgr")
             .whereRecord('0', wallAtTheRight("vine"))
             .tiles("..0.")
             .swap(3, 0, Left)
             .becomes("rrgr");
         TestBoard b("~~r~/rrgP");
         b.where('P', "pumpkin").whereRecord('0', wallAtTheRight("vine", 0));
         // The numbers are places along one vine. The match crosses place 1, but it is place 2,
         // the last, that gives way and turns into vine_path. One quiet move later it has grown
         // back. The picture draws the vine as '0' at each place, whatever its number.
         b.whereRecord('1', wallAtTheRight("vine", 1)).whereRecord('2', wallAtTheRight("vine", 2));
         b.whereRecord('a', wallAtTheRight("vine_path")).tiles("..02/.1..").refill("op");
         b.swap(2, 1, Down).becomes("..0a/.0..", Layer::WALLS);
         wait(b).becomes("..00/.0..", Layer::WALLS);
     }},
    {"A cage opens at zero. Matches beside it hurry it up.",
     [] {
         TestBoard b("rrgr#/C###C");
         // A move takes one off each cage, and a match beside it takes one more. The near cage
         // goes from 2 to 0 and frees its b; the far one still has 1 left.
         b.whereRecord('C', fruitUnder("timelock", "2")).swap(3, 1, Left).becomes("~~~g#/b###C");
     }},
    {"These locks run for ages. Every match at a cage hurries it along.",
     [] {
         TestBoard b("rrgr#/C###C");
         b.whereRecord('C', fruitUnder("timelock", "14")).swap(3, 1, Left);
         // The same rule with larger numbers: 14 - 1 - 1 = 12 beside the match, and 14 - 1 = 13
         // away from it.
         EXPECT_EQ(b.at(0, 0).getModifierLayer(), 12);
         EXPECT_EQ(b.at(4, 0).getModifierLayer(), 13);
     }},
    {"The door opens and shuts with every move. Match there while it's open.",
     [] {
         BesideAMatch b;
         b.whereRecord('P', fruitUnder("cryo_chamber", R"("closed")"));
         // An odd number of quiet moves leaves the door open for the match that follows.
         for (const bool open : {true, false, true}) EXPECT_EQ(wait(b).at(1, 0).modifier.open, open);
         EXPECT_FALSE(b.match().at(1, 0).hasModifier());
     }},

    // ---- after every move ----
    {"After every swap the belt moves one step. Try it!",
     [] {
         TestBoard b("op#rg/###yb");
         b.where('>', "conveyor_belt", {}, "right").where('V', "conveyor_belt", {}, "down");
         // The four belts form a ring: r moves right, g down, b left and y up. The fruit at the
         // end must arrive at the start in the same step.
         b.where('<', "conveyor_belt", {}, "left").where('A', "conveyor_belt", {}, "up").tiles("...>V/...A<");
         wait(b).becomes("po#yr/###bg");
     }},
    {"After every move, a paint tile gives its colour to the fruit on it.",
     [] { wait(board("op#g").where('c', "color_changer", "blue").tiles("...c")).becomes("po#b"); }},
    {"After every move, the wheel turns its ring of fruit by one place.",
     [] {
         TestBoard b("op#/rgb/y~p/gbo");
         // The letter marks the upper left cell of the 3x3 wheel. Its ring of eight moves on by
         // one, and the gap in the middle stays where it is.
         b.whereRecord('S',
                       R"({"type": "object_spinner", "data": {"index": "3x3", "direction": ["clockwise"]}})");
         wait(b.tiles(".../S../.../...")).becomes("po#/yrg/g~b/bop");
     }},
    {"After every move, a spring throws its fruit to the target.",
     [] {
         TestBoard b("op#g~b");
         b.where('1', "spring", {}, 1).where('2', "spring", {}, 2).tiles("...1.2");
         // Spring and target belong together by number, not by place: 1 throws from x = 3 to x = 5
         // and 2 throws back. The two fruits cross in one move, so neither may overwrite the
         // other.
         b.where('3', "spring_target", {}, 1).where('4', "spring_target", {}, 2).tiles("...4.3");
         wait(b).becomes("po#b~g");
     }},
    {"Once in every move, each pair of tiles swaps what lies on it.",
     [] {
         TestBoard b("op#g~b");
         // The pair has changed places once before the first move. The move then swaps it back to
         // how it was drawn.
         b.where('1', "piece_swapper", {}, 1).tiles("...1.1").becomes("op#b~g");
         wait(b).becomes("po#g~b");
     }},
    {"Yogurt creeps on after every move that breaks none. Match beside it!",
     [] {
         wait(board("op/##/Yg").where('Y', "yogurt")).becomes("po/##/YY");
         EXPECT_EQ(matchesBeside("yogurt"), 1);
     }},
    {"Leave its spark alone, and the fruit turns special. Matches beside it put it out.",
     [] {
         const char* machine =
             R"({"type": "trans_machine", "data": {"fireMolecule": 9, "moleculeExplodeAt": 3,
             "gameObjectData": [{"gameObject": {"selectedItem": "bomb_breaker"}, "itemScore": {"text": "1"}}]}})";
         TestBoard b("op#gM");
         b.whereRecord('M', machine).where('1', "trans_machine_molecule", {}, 1).tiles("...1.");
         // The spark starts at 1 and goes off at 3, which takes two moves. The machine's list has
         // a single entry, so the outcome is sure to be a bomb.
         wait(b, 2).becomes("op#@M");

         TestBoard matched("rrgr#/b###M");
         matched.whereRecord('M', machine).where('1', "trans_machine_molecule", {}, 1).tiles("...../1....");
         // The spark lies on the b below the match. Looking for the component tells whether it is
         // out, without waiting for the bomb that should not come.
         EXPECT_FALSE(matched.swap(3, 1, Left).at(0, 0).hasComponentOfType(ComponentType::MOLECULE));
     }},
    {"The snail eats a fruit with every move. Aim for its head. Gently.",
     [] {
         wait(board("op#/##b/##H").where('H', "snail_head").where('T', "snail_tail")).becomes("po#/##H/##T");
         EXPECT_EQ(matchesBeside("snail_head"), 1);
     }},
    {"Is someone in there? Break the shells before they count to zero!",
     [] {
         EXPECT_EQ(matchesBeside("snail_shell", 5), 1);
         TestBoard b("op#S");
         b.where('S', "snail_shell", {}, 5).where('H', "snail_head");
         // Four moves leave a shell of 5 closed, and the pair at the left is back in place. The
         // fifth hatches it.
         wait(b, 4).becomes("op#S");
         wait(b).becomes("po#H");
     }},
    {"The nest lays a shell every few moves. Does it ever rest?",
     [] {
         TestBoard b("op#gb#y");
         b.whereRecord(
             'N', R"({"type": "snail_shell_spawner", "data": {"turnsToSpawn": 3, "maxSnailAmount": [2]}})");
         b.where('S', "snail_shell").tiles("......N");
         EXPECT_EQ(count(wait(b, 2), "S"), 0);
         // turnsToSpawn is 3: nothing after two moves, one shell after the third.
         EXPECT_EQ(count(wait(b), "S"), 1);
     }},

    // ---- what a piece throws or leaves behind ----
    {"Bees match with lemons and leave honey behind.",
     [] { board("Bygy").where('B', "bee").where('h', "honey").swap(3, 0, Left).becomes("h...", HONEY); }},
    {"Matched bees leave honey behind. A match beside a comb brings even more!",
     [] {
         board("Bygy").where('B', "bee").where('h', "honey").swap(3, 0, Left).becomes("h...", HONEY);
         Thrower comb("honeycomb");
         comb.where('h', "honey");
         // The comb itself is hit here, and it brings three pieces of honey, against the one that
         // the matched bee above leaves in its own cell.
         EXPECT_EQ(count(comb.match(), "h", HONEY), 3);
     }},
    {"Match beside the pot and it throws honey. I will hold the spoon.",
     [] {
         Thrower pot("fountain_honey");
         pot.where('h', "honey");
         EXPECT_EQ(count(pot.match(), "h", HONEY), 2);
     }},
    {"Peanuts match with oranges and throw butter. Match on it to scoop it up.",
     [] {
         TestBoard b("Pogo#bygy");
         b.where('P', "peanut").where('h', "peanut_butter").swap(3, 0, Left);
         // Peanut butter lies in the same layer as honey, so the constant serves for both.
         EXPECT_EQ(count(b, "h", HONEY), 1);
         EXPECT_EQ(matchesOn("peanut_butter"), 1);
     }},
    {"Matched seed fruit throws a seed. In a few moves it grows into another.",
     [] {
         TestBoard b("GH####/######/Srgr#b");  // no seed lands on `path_gems`
         b.where('G', "path_gems", "green").where('H', "path_gems", "orange");
         b.where('S', "seed_fruit").where('s', "seed").swap(3, 0, Left);
         EXPECT_EQ(count(b, "s"), 1);
         // The matched S is gone by now, so the one found here must have grown from the seed.
         EXPECT_EQ(count(wait(b, 4), "S"), 1);
     }},
    {"Slices match with strawberries and leave a rind. Match beside it to tidy up.",
     [] {
         TestBoard b("Srgr");
         b.where('S', "blood_orange_slice").where('R', "blood_orange_rind").swap(3, 0, Left).becomes("R~~g");
         EXPECT_EQ(matchesBeside("blood_orange_rind"), 1);
     }},
    {"Match it with strawberries before its count runs out, or it goes up in smoke.",
     [] {
         for (const bool inTime : {true, false}) {
             TestBoard b("op##/####/Drgr");
             b.where('D', "dragon_fruit", {}, 4).goal("dragon_fruit", 9);
             // With a count of 4 the fruit can still be matched after four moves. After the fifth
             // it is gone, the three no longer line up, and nothing is collected.
             wait(b, inTime ? 4 : 5).swap(3, 0, Left);
             EXPECT_EQ(collected(b), inTime);
         }
     }},
    {"Every match beside it takes a bite, and a star flies off to make a special fruit.",
     [] {
         TestBoard b("rrgr#bgby/Dd###ygyo/dd###bybg");
         b.where('D', "donut", {}, 3).where('d', "donut", {}, 0).swap(3, 2, Left);
         EXPECT_EQ(b.at(0, 1).layerCount(), 2);
         EXPECT_EQ(count(b, SPECIAL), 1);
     }},
    {"Match beside a fountain, and it turns three fruits to its own colour.",
     [] {
         Thrower b("fountain", "purple");
         // No fruit was purple before, so the count is exactly what the fountain turned.
         EXPECT_EQ(count(b.match(), "p"), 3);
     }},
    {"Match beside a splasher, and it paints its four corners in its own colour.",
     [] {
         TestBoard b("#r#/#r#/gbr/#S#/y#o");
         // The match is the upright line of reds that ends just above the splasher. The four cells
         // that touch its corners turn purple, and the splasher is used up.
         b.where('S', "splasher", "purple").swap(2, 2, Left).becomes("#~#/#~#/p~p/#~#/p#p");
     }},
    {"Three matches beside the pump, and it throws crystals onto the board.",
     [] {
         Thrower b("fountain_path_gems", "blue");
         b.where('G', "path_gems", "blue");
         // Nothing may come before the third match, so the first two are checked for 0 as well.
         for (const int crystals : {0, 0, 3}) EXPECT_EQ(count(b.match(), "G"), crystals);
     }},
    {"Three matches beside it coat three fruits. Matches with chocolate count twice.",
     [] {
         Thrower fountain("chocolate_fountain", {}, 2);
         // Fixes the random choice of fruits, so that each run coats the same ones.
         fountain.seed(1);
         for (const int coated : {0, 0, 3})
             EXPECT_EQ(countUnder(ModifierType::CHOCOLATE, fountain.match()), coated);
         TestBoard b("Cbgb");
         b.whereRecord('C', fruitUnder("chocolate_modifier", "0")).goal("match_object", 99, "blue");
         // One coated fruit doubles the whole match: 3 * 2 = 6. If it counted twice by itself
         // alone, the result would be 4.
         EXPECT_EQ(collected(b.swap(3, 0, Left)), 6);
     }},
    {"Light all its lamps with matches beside it, and it throws three special fruits.",
     [] {
         Thrower b("prize_box", {}, 3);
         // Three matches light the three lamps, and it takes a fourth to open the box.
         for (const int thrown : {0, 0, 0, 3}) {
             EXPECT_EQ(count(b.match(), SPECIAL), thrown);
         }
     }},
    {"Matches beside a box unwrap it. There is always something inside.",
     [] {
         BesideAMatch b;
         b.where('P', "surprise_box", {}, 1);
         b.set("data",
               R"([{"type": "surprise_box", "id": 1, "layer": 2, "objects": [{"type": "rainbow"}]}])");
         EXPECT_EQ(b.matchesUntilGone(), 3);
         EXPECT_EQ(count(b, "*"), 1);
     }},
    {"Each match beside it shortens the fuse. Every move changes what it shows.",
     [] {
         BesideAMatch b;
         b.where('P', "cherry_bomb", {}, 1);
         // Both looks are copies, since the piece changes in between. A match is also a move, so
         // the second look shows the next variant as well as one layer less.
         const PieceLook later = wait(b).at(1, 0).look(), hit = b.match().at(1, 0).look();
         EXPECT_EQ(std::pair(int(later.variant), later.layerCount), std::pair(1, 3));
         EXPECT_EQ(std::pair(int(hit.variant), hit.layerCount), std::pair(2, 2));
     }},
    {"At the third match it goes off, and throws three of whatever it shows!",
     [] {
         Thrower b("cherry_bomb", {}, 1);
         // With a single kind to show, the thrown pieces are arrows whatever the moves have
         // changed, and can be counted by one letter.
         b.set("data", R"([{"type": "cherry_bomb", "id": 1, "objects": [{"types": "row_breaker"}]}])");
         for (const int thrown : {0, 0, 3}) EXPECT_EQ(count(b.match(), "-"), thrown);
     }},
    {"It wraps fruit in leaves. Match beside a leaf to find a special fruit inside!",
     [] {
         TestBoard b("op#gb#C");
         EXPECT_EQ(countUnder(ModifierType::SPINACH, wait(b.where('C', "spinach_cannon"))), 1);
         BesideAMatch leaf;
         // The arrow is inside from the start. Beside the match it must lose its leaf and stay on
         // the board, not fire.
         leaf.whereRecord('P', fruitUnder("spinach", "0", "row_breaker"));
         EXPECT_EQ(count(leaf.match(), "-"), 1);
     }},

    // ---- in levels of their own kind ----
    {"Match on your rival's tiles to make them yours. Win enough before the bell!",
     [] {
         TestBoard b("rrgr");
         b.where('B', "controllable_tile", {}, "boss").tiles("BBBB").set("mode", R"("boss_battle")");
         EXPECT_TRUE(isWon(b.set("goals", R"([{"type": "boss", "value": 3}])").swap(3, 0, Left)));
     }},
    {"Break the shield first. Then the tile under it can be yours.",
     [] {
         TestBoard b("rrgr");
         b.where('B', "controllable_tile", {}, "boss").tiles("BBBB").set("mode", R"("boss_battle")");
         b.where('S', "shield").tiles(".S..").set("goals", R"([{"type": "boss", "value": 3}])").refill("ggr");
         // The first match wins two tiles and breaks the shield in the middle, which is one short
         // of 3. The refill makes "ggrg", so the same swap matches again and wins the third.
         EXPECT_FALSE(isWon(b.swap(3, 0, Left)));
         EXPECT_TRUE(isWon(b.swap(3, 0, Left)));
     }},
    {"Every crystal you match takes our friend one step along the way.",
     [] {
         TestBoard b("GGbG##/PgybyE");
         b.where('G', "path_gems", "red").where('>', "path_chase", {}, "right").tiles("....../>>>>>>");
         b.where('P', "path_character").where('E', "path_end").set("mode", R"("path")");
         b.set("goals",
               R"([{"type": "path", "object_type": "path_end", "value": 1, "path_movement": "path_gems"}])");
         // Three crystals make three steps, from x = 0 to x = 3. The fruit he passes moves back
         // one cell each, so nothing on the path is lost.
         b.swap(3, 1, Left).becomes("~~~b##/gybPyE");
     }},
    {"Hmph. Small fire. Match the extinguishers, and they fly to it.",
     [] {
         TestBoard b("EEgE##F");
         b.where('E', "extinguisher", "red")
             .where('F', "fire")
             .goal("fire", 1)
             .set("mode", R"("kitchen_fire")");
         // The fire lies behind a gap, out of reach of the match itself, so winning proves that
         // the extinguishers flew there.
         EXPECT_TRUE(isWon(b.swap(3, 0, Left)));
     }},
};

// Maps each sentence to the card or lesson that says it. If a lesson shows no picture with a sentence, the
// value is empty, and the sentence needs no board.
std::map<std::string, std::string> sentencesOfTheGame() {
    const rt::Value early = levelsIn("content/texts/en-US.json");  // the texts of the first levels
    const rt::Value later = levelsIn("content/texts/tutorial/en-US.json");
    std::map<std::string, std::string> speakers;
    const auto add = [&](std::string_view key, std::string_view speaker) {
        // A text is looked up in the first file and, if its key is missing there, in the second. A
        // sentence said in several places keeps one entry, with the last speaker.
        speakers[(early.has(key) ? early : later)[key].toString()] = speaker;
    };
    for (const CardKind& card : CARD_KINDS) {
        add(card.body, card.name);
        if (!card.secondPage.empty()) add(card.secondPage, card.name);
    }
    // From the lessons, just the balloons of those with the type "level" are taken. The lesson's
    // id is the speaker if the command has a text_asset; otherwise the speaker stays empty.
    const rt::Value lessons = levelsIn("content/config/tutorial/TutorialConfig.json")["tutorial"];
    for (const auto& [id, lesson] : lessons.members())
        for (const rt::Value& step : lesson["steps"].elements())
            for (const rt::Value& line : step["commands"].elements())
                if (const auto command = GameCommand::fromString(line.text());
                    lesson["type"] == "level" && command.name == "addBalloon")
                    add(command.param["text"].toString(), command.param.has("text_asset") ? id : "");
    return speakers;
}

// Checks both ways: a promise that the game no longer makes fails, and so does a sentence that no
// board acts out.
TEST(Cards, keep_their_word) {
    std::map<std::string, std::string> speakers = sentencesOfTheGame();
    for (const auto& [sentence, keep] : PROMISES) {
        SCOPED_TRACE(sentence);
        // erase returns how many entries it removed, so 0 means the words have changed or gone.
        // The failure does not end the test, and the board is still played.
        if (!speakers.erase(sentence)) ADD_FAILURE() << "The game does not say this any more.";
        keep();
    }
    // What is left was said by the game but not struck off above.
    for (const auto& [sentence, speaker] : speakers)
        if (!speaker.empty())
            ADD_FAILURE() << speaker << " says \"" << sentence << "\", and no board here acts it out.";
}

}  // namespace
}  // namespace test
