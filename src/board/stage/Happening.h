// What the rules tell the stage. Each happening has the time at which the player should see it, in seconds
// from the start of its pass. A list is in the order in which the rules acted, which is not the order of
// time; the happenings of one piece are meant to be played one after the other.
#pragma once
#include "board/definitions/BreakType.h"
#include "board/match/MatchType.h"
#include "board/model/FixedList.h"
#include "board/model/PieceLook.h"

#include <variant>

namespace game {

// Seconds between the hits of a wave: from cell to cell along a line, from ring to ring round a bomb.
inline constexpr double EXPLODE_DELAY_DURATION = 0.07;
// Seconds between the two waves of a cross, and of a strike in eight directions.
inline constexpr double COLUMNS_AFTER_ROWS = 0.2, DIAGONALS_AFTER_LINES = 0.3;

struct PathPoint {
    std::int8_t x;
    std::int8_t y;
    bool fromPortalOutlet = false;  // here the piece comes out of a portal

    static PathPoint at(Cell cell) { return {std::int8_t(cell.x), std::int8_t(cell.y)}; }
    Cell cell() const { return {x, y}; }
};
using Path = FixedList<PathPoint, 24>;  // only the corners, without the cell it starts in

enum class Motion : std::uint8_t {
    Swap,
    Fall,     // by gravity, also right after a refill
    Carried,  // by a belt, a path or a spinner; slower than a swap
    // Off the end of a track, and in again elsewhere. The path has three cells: the one beyond the end, the
    // one from which the piece comes in again, and the one where it stops.
    Wrapped,
    Pulled,  // by a magnet, in a fixed time; in the rules the piece stays where it is
    Thrown,  // by a spring
    Spun,    // by a swapper: the piece spins away, and in again on the other swapper
    Shuffled,
    Jump,  // without an animation
};

struct Arrival {
    enum Kind : std::uint8_t {
        Placed,
        Refill,    // one cell above its spawn point; a Moved follows
        Match,     // made by a match; the Hit of each matched piece names it in `mergesInto`
        Launched,  // flies in from the cell `from`
        Surprise,  // out of the box that stood in its cell
    } kind = Placed;
    Cell from;
    PieceData tweenInfo;
};

enum class MorphEffect : std::uint8_t { None, Spark, BonusPulse, Appear };

namespace happened {

struct Added {
    PieceLook piece;
    Arrival arrival;
};

struct Moved {
    ObjectId piece;
    Cell from;
    Path path;
    Motion motion;
    int distance = 0;  // in a refill: how many pieces drop from the same spawn point before this one
};

// The piece nudges towards a neighbour and comes back.
struct SwapFailed {
    ObjectId piece;
    Cell towards;
};

struct Hit {
    PieceLook piece;  // after the hit
    bool gone;
    bool playEffect;
    bool fromMatch;
    int multiplier;
    bool doubled;         // a piece of its match stood on a doubler
    BreakType shape;      // the shape in which the piece now breaks others; DEFAULT if it breaks none
    rt::Name morphType;   // the kind of combination: "rainbow", "magnet", "match_rocket_rocket"
    ObjectId mergesInto;  // the special piece that its match made
    Cell mergeCell;
};

// The same piece looks different: its colour, its countdown, its modifier. For a spinner, a spring or the
// character of a path, this shows the piece at work.
struct Changed {
    PieceLook piece;
};

// The piece does something that leaves its look as it is.
struct Acted {
    ObjectId piece;
    enum Kind : std::uint8_t {
        Trembles,    // a splasher that is set off
        Squashes,    // a splasher splashes
        Blinks,      // a machine before its throw
        Reacts,      // a part of a 2x2 block is hit
        FeelsBlast,  // something broke beside it or in its cell
        SeesMoveEnd,
    } kind;
};

// `piece.modifier` is NONE if this hit has removed the modifier.
struct ModifierHit {
    PieceLook piece;
    ModifierType modifier;
};

struct Morphed {
    ObjectId before;
    PieceLook piece;
    MorphEffect effect;
};

struct Removed {
    ObjectId piece;
};

// A blast that does not come from the piece in its cell, but from a rocket's load or from the bomb booster.
struct Blast {
    BreakType shape;
    Cell cell;
    Color color;
};

struct Flight {
    enum Kind : std::uint8_t {
        RainbowTrail,
        Rocket,
        BonusStar,
        CloningCharge,
        Leaf,
        Molecule,
        SplasherJet
    } kind;
    ObjectId source;  // a bonus star has none, and comes from the counter of moves
    Cell from;
    ObjectId target;
    Cell to;
    Color color;
    double duration;
};

struct Sound {
    rt::Name name;
    bool multiple = true;
    bool interruptable = false;
};

// A particle preset, played once.
struct Effect {
    rt::Name preset;
    Cell cell;
};

// A Moved follows for each piece that changes places.
struct Shuffling {
    bool noMoves;
};

// A move was taken back: all pieces fall off the screen, and the board is drawn anew.
struct Undone {};

struct Shaken {};

}  // namespace happened

struct Happening {
    double time;
    std::variant<happened::Added, happened::Moved, happened::SwapFailed, happened::Hit, happened::Changed,
                 happened::ModifierHit, happened::Morphed, happened::Removed, happened::Blast,
                 happened::Flight, happened::Sound, happened::Effect, happened::Shuffling, happened::Undone,
                 happened::Shaken, happened::Acted>
        what;
};

}  // namespace game
