#pragma once
#include "board/definitions/BreakType.h"
#include "board/definitions/ColorConfig.h"
#include "board/model/Cell.h"
#include "board/model/FixedList.h"

#include <bitset>

namespace game {

struct GameObjectDef;

// What the components and the class of one piece remember. It is part of the piece and copied for undo, so it
// is small and plain: nothing on the heap, and no reference to another piece.
struct ComponentState {
    static constexpr int MAX_MORPH_TYPES = 4;

    struct Breaker {
        FixedList<BreakType, 4> shapes;
        Color color = Color::ANY;
        FixedList<rt::Name, MAX_MORPH_TYPES> morphTypes;
    } breaker;

    rt::Name morphType;
    std::bitset<KEY_COUNT> occupiedKeys;  // the cells of a buried target that are still covered

    // A part of the piece's look, whose meaning depends on the type. A pie: a bit for each Color that it has.
    // A part of a snail: a bit for each Direction in which the snail continues. A tile of the boss battle:
    // its Controller. A disco square: whether it is lit. A cannon: whether it is about to fire. A cherry
    // bomb: the entry on show. A shell: the moves until it hatches. A machine: its lit lamps.
    std::uint8_t variant = 0;
    bool collected = false;
    bool creepBroken = false;
    bool ignoreFirstAnimation = false;  // for muffins made by a molecule: they appear without an animation

    // For pieces whose class acts every few moves.
    bool validSwap = false;  // the player has swapped since the piece last counted a move
    // Splasher: it will splash. Swapper: it is done for this move. Machine: it has thrown in the tutorial.
    bool marked = false;
    int turnCount = 0;

    // The molecule on a piece. A machine uses only `convertedPiece`: what its latest molecule will create.
    struct Molecule {
        const GameObjectDef* convertedPiece = nullptr;
        std::int16_t moleculeState = 1;  // its charge
        std::int16_t moleculeExplodesAt = 4;
        bool validSwap = false;
        bool moleculeMatched = false;  // hit in this move
    } molecule;

    struct Snail {
        std::int16_t place = 0;  // the part's number in the chain, which rises towards the head
        Direction facing = Direction::NONE;
        bool initialDirectionPicked = false;  // just hatched: it will go where it faces
        bool stunned = false;
        bool swapSeen = false;
        bool falling = false;  // its head is gone, or it is being replaced: hits no longer cut the snail
    } snail;

    struct Vine {
        std::uint8_t insideDirections = 0;   // walled sides hit in this cascade from inside the cell
        std::uint8_t outsideDirections = 0;  // walled sides hit in this cascade from the next cell
        bool broken = false;                 // set on the pumpkin: its vine was cut in this cascade
    } vine;
};

}  // namespace game
