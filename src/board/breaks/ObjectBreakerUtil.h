// Everything that breaks more than one piece: the shapes of the special pieces, boosters and attacks.
//
// A break carries out all its hits at once, within the call. The stage shows each hit at a time of its own,
// in seconds from the start of the pass; that makes the wave on screen. A special piece that is hit also goes
// off at once, and its wave starts at the time of that hit. So the order of the calls decides the game and
// the times decide the picture. A few changes happen later than the call: a fruit turns into an arrow only
// when the rainbow's beam arrives. The model's own clock runs these, before any of the pass is shown.
#pragma once
#include "board/model/GameObject.h"
#include "board/stage/Happening.h"

#include <span>

namespace game::ObjectBreakerUtil {

using Types = std::span<const rt::Name>;

inline constexpr double ANIMATION_BREAK_OFFSET = 0.03;  // seconds from a hit to the breaks that follow it

// How a pattern runs over the board.
struct Wave {
    double start = 0;
    double step = 0;  // seconds from cell to cell, or from ring to ring
    BreakBy by = BreakBy::SpecialPiece;
    ObjectList* explodedObjects = nullptr;  // what this booster has hit already; it hits each piece once

    Wave later(double seconds) const { return {start + seconds, step, by, explodedObjects}; }
};

// ---- lines and shapes (BreakPatterns.cpp); on the board, VECTOR_UP leads down and VECTOR_DOWN up ----
inline constexpr Cell VECTOR_UP{0, -1};
inline constexpr Cell VECTOR_DOWN{0, 1};
inline constexpr Cell VECTOR_LEFT{-1, 0};
inline constexpr Cell VECTOR_RIGHT{1, 0};
inline constexpr Cell VECTOR_UP_LEFT{-1, -1};
inline constexpr Cell VECTOR_UP_RIGHT{1, -1};
inline constexpr Cell VECTOR_DOWN_LEFT{-1, 1};
inline constexpr Cell VECTOR_DOWN_RIGHT{1, 1};
inline constexpr std::array VECTORS_COLUMN{VECTOR_DOWN, VECTOR_UP};
inline constexpr std::array VECTORS_ROW{VECTOR_LEFT, VECTOR_RIGHT};
inline constexpr std::array VECTORS_X{VECTOR_UP_LEFT, VECTOR_UP_RIGHT, VECTOR_DOWN_LEFT, VECTOR_DOWN_RIGHT};

struct Walk {
    Cell from;
    std::span<const Cell> vectors;
    rt::Name source;
    int maxDistance = 99;
};

bool breakNext(Cell, GameObject& origin, const Wave&, rt::Name source = {});  // true: the cell stops the walk
void breakAlongVectors(GameObject& origin, const Walk&, const Wave&);
void breakColumn(GameObject& origin, int diameter, const Wave& = {});
void breakRow(GameObject& origin, int diameter, const Wave& = {});
void breakCross(GameObject& origin, int radius, const Wave& = {});
void break8Direction(GameObject& origin, const Wave& = {});
void breakX(GameObject& origin, const Wave& = {});
void breakXSmall(GameObject& origin, const Wave& = {});
void breakDiamond(GameObject& origin, int maxRadius, const Wave& = {});  // rings 1 to maxRadius - 1
void breakSquare(GameObject& origin, int radius, BreakBy = BreakBy::SpecialPiece);

// ---- rainbows and magnets (ColorClears.cpp); with types, each piece first turns into one of them ----
void breakTheSameColor(GameObject& origin, Color, Types, double start);
void breakTheSameColorOnNextReduce(GameObject& origin, Color, Types);
void magnetizeTheSameColor(GameObject& magnet, Color, Types = {}, double start = 0);
void magnetizeAllColors(GameObject& magnet, double start);
void breakAllLayersBelow(GameObject&, double time);

// ---- rockets, morphs and attacks (AimedBreaks.cpp) ----
enum class BoosterFrom { Player, Event };  // Event: a gift for a win streak, thrown from a truck
enum class AttackStyle { None, Column, Row, Square };

void butterflyEffectThenMorph(GameObject& rocket);
bool morphWithBooster(Board&, rt::Name type, BoosterFrom = BoosterFrom::Player);  // false: too few fruit
GameObject* morphObjectTo(GameObject&, Types, Color = Color::NONE, MorphEffect = MorphEffect::None);
ObjectList morphRandomOfTheSameColor(GameObject&, Types = {}, int count = 1);
AttackStyle attackStyleNamed(rt::Name);                                          // "column", "row", "2x2"
double runAttackLogic(Board&, AttackStyle, int attackSize, Types effects = {});  // its duration in seconds

// ---- the whole board, and lists (BoardBreaks.cpp) ----
inline constexpr std::array WHOLE_BOARD_TIMES{0.3, 0.305, 0.31, 0.315, 0.32, 0.325, 0.33, 0.335, 0.34};

void breakAll(GameObject& origin);
void breakAllWithTime(GameObject& origin, std::span<const double> timeByDistance = WHOLE_BOARD_TIMES);
bool canBreakAllBonuses(const Board&);
bool breakAllBonuses(Board&);
void breakArray(const ObjectList&);
void breakArrayOnNextReduce(const ObjectList&);

// ---- choosing pieces ----
ObjectList getRandomOnNextReduce(const GameObject& except, int count = 3);
ObjectList selectNumObject(Board&, int count);  // plain fruit
void goalBasedSort(ObjectList&, Board&);        // what helps the goals most comes first

// ---- moving pieces ----
enum class Slide { Both, First, Second, Neither };

void moveObjectTo(GameObject&, Cell, double time = 0, Motion = Motion::Carried);
void wrapObjectTo(GameObject&, Cell, Direction out, Direction in, double time = 0);
void swapObjects(GameObject&, GameObject&, Slide = Slide::Both);
void shiftBoard(Board&, Cell position, Direction);  // moves the row or column of `position` round by one cell

// ---- what the patterns have in common ----
double hitTime(const GameObject&);    // seconds into the pass at which the piece's hit is seen
bool isSpokenFor(const GameObject&);  // a match or a combination is already breaking the piece

}  // namespace game::ObjectBreakerUtil
