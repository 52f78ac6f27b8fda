// The scenes of the cards about elements that are worn away by matches beside them or on top of them.
#include "features/tutorial/cards/MiniBoard.h"
#include "ui/boardview/BoardGeometry.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

// ---- beside a match ----

struct Wear {
    const char* before;
    const char* after;  // null: the element disappears
    std::vector<rt::Name> presets;
    double pause = MiniBoard::_transitionSpeed;
};

void wearAway(MiniBoard& board, const Pieces& blockers, const Wear& wear) {
    wear.after ? board.redraw(blockers, wear.after) : board.hidePieces(blockers);
    for (const rt::Image* blocker : blockers) board.playParticles(*blocker, wear.presets);
}

Script sugar(MiniBoard& board, Wear wear) {
    const Pieces reds = board.pieces("red"), blockers = board.pieces(wear.before);
    for (;;) {
        board.redraw(blockers, wear.before);
        board.initPieces(reds, {{4, 1}, {3, 2}, {3, 3}});
        board.initPieces(blockers, {{2, 1}, {2, 2}, {2, 3}});
        co_await board.wait();
        co_await board.move(*reds[0], {-1, 0});
        board.match(reds);
        wearAway(board, blockers, wear);
        co_await board.wait(wear.pause);
    }
}

Script muffins(MiniBoard& board, Wear wear) {
    const Pieces reds = board.pieces("red"), muffins = board.pieces(wear.before);
    for (;;) {
        board.redraw(muffins, wear.before);
        board.initPieces(reds, {{4, 1}, {3, 2}, {3, 3}});
        board.initPieces(muffins, {{3, 1}, {2, 2}, {2, 3}});
        co_await board.wait();
        co_await board.swap(*muffins[0], *reds[0]);
        board.match(reds);
        wearAway(board, muffins, wear);
        co_await board.wait(wear.pause);
    }
}

Script sugarOfTwoLayers(MiniBoard& board) {
    const Pieces reds = board.pieces("red"), greens = board.pieces("green"),
                 blockers = board.pieces("sandwich_2");
    for (;;) {
        board.redraw(blockers, "sandwich_2");
        board.initPieces(reds, {{5, 1}, {4, 2}, {4, 3}});
        board.initPieces(greens, {{4, -1}, {4, 0}, {4, 1}}, Shown::Faded);
        board.initPieces(blockers, {{3, 1}, {3, 2}, {3, 3}});
        co_await board.wait();
        co_await board.move(*reds[0], {-1, 0});
        board.match(reds);
        wearAway(board, blockers, {"sandwich_2", "sandwich_1", {"cheese"}});
        co_await board.wait();
        co_await board.fall(greens, 2);
        board.match(greens, "green");
        wearAway(board, blockers, {"sandwich_1", nullptr, {"toast", "toast"}});
        co_await board.wait();
    }
}

Script iceCubes(MiniBoard& board) {
    const Pieces purples = board.pieces("purple"), cubes = board.pieces("ice_cube");
    for (;;) {
        board.redraw(cubes, "ice_cube");
        board.initBlock(cubes, {3, 3});
        board.initPieces(purples, {{3, 2}, {4, 2}, {5, 1}});
        co_await board.wait();
        co_await board.move(*purples[2], {0, 1});
        board.match(purples, "purple");
        board.redraw(cubes, "purple");
        co_await board.wait();
        board.match(cubes, "purple");
        co_await board.wait();
    }
}

// ---- under a match ----

constexpr const char* ICE[] = {"ice_floor_0", "ice_floor_1", "obstruction"};  // thinnest first

Script ice(MiniBoard& board, int layers) {
    const Pieces floor = board.pieces(ICE[0]), reds = board.pieces("red");
    const char* const COLORS[] = {"green", "purple"};
    const Pieces falling[] = {board.pieces(COLORS[0]), board.pieces(COLORS[1])};
    for (;;) {
        board.redraw(floor, ICE[layers - 1]);
        board.initBlock(floor, {1, 2});
        board.initPieces(reds, {{3, 1}, {2, 2}, {1, 2}});
        co_await board.wait();
        co_await board.move(*reds[0], {0, 1});
        board.match(reds);
        for (int left = layers - 1, row = 0; left > 0; --left, ++row) {
            board.redraw(floor, ICE[left - 1]);
            board.initBlock(falling[row], {1, 1}, Shown::Faded);
            co_await board.wait(0.2);
            co_await board.fall(falling[row], 1);
            board.match(falling[row], COLORS[row]);
        }
        board.hidePieces(floor);
        co_await board.wait();
    }
}

struct TileLayer {
    const char* texture;
    rt::Name preset;  // particles when the layer disappears
};

// Each swap makes two matches, which remove the topmost layer from the lower six of nine tiles.
Script tiles(MiniBoard& board, std::vector<TileLayer> layers) {
    const Pieces all = board.pieces(layers.front().texture, 9), struck(all.begin() + 3, all.end());
    const Pieces reds = board.pieces("red"), purples = board.pieces("purple");
    for (;;) {
        board.redraw(all, layers.front().texture);
        board.initBlock(all, {1, 1});
        for (std::size_t layer = 0; layer < layers.size(); ++layer) {
            board.initPieces(purples, {{2, 2}, {1, 3}, {3, 3}});
            board.initPieces(reds, {{1, 2}, {3, 2}, {2, 3}});
            if (layer == 0) co_await board.wait();
            co_await board.swap(*reds[2], *purples[0]);
            board.match(reds);
            board.match(purples, "purple");
            for (const rt::Image* tile : struck) board.playParticles(*tile, {layers[layer].preset});
            co_await board.wait(0.1);
            layer + 1 < layers.size() ? board.redraw(struck, layers[layer + 1].texture)
                                      : board.hidePieces(struck);
            co_await board.wait(0.7);
        }
    }
}

Script buriedTarget(MiniBoard& board, const char* texture) {
    constexpr float TILT = rt::radians(10);
    rt::Image& target = board.piece(texture);
    target.setBox({0.9f * CELL, 1.9f * CELL});
    board.centerPivot(target);
    const Pieces top = board.pieces(ICE[0]), middle = board.pieces(ICE[0]), bottom = board.pieces(ICE[0]);
    const Pieces reds = board.pieces("red"), greens = board.pieces("green");
    for (;;) {
        board.initPiece(target, {2, 2});
        target.setY(target.y() + HALF_CELL);
        board.initBlock(top, {1, 1});
        board.initBlock(middle, {1, 2});
        board.initBlock(bottom, {1, 3});
        board.initPieces(reds, {{3, 1}, {2, 2}, {1, 2}});
        board.initBlock(greens, {1, 1}, Shown::Faded);
        co_await board.wait();
        co_await board.move(*reds[0], {0, 1});
        board.match(reds);
        board.hidePieces(middle);
        co_await board.wait(0.2);
        co_await board.fall(greens, 2);
        board.match(greens, "green");
        board.hidePieces(bottom);
        co_await board.tween(target, 0.2).scale(1.1f);
        for (int turn = 0; turn < 3; ++turn)
            co_await board.tween(target, 0.2).rotation(turn == 1 ? -TILT : TILT);
    }
}

constexpr TileLayer CRACKER_1{"capsule_1", "capsuleglow_green"}, CRACKER_2{"capsule_2", "capsuleglow_gold"},
    CRACKER_3{"capsule_3", "capsuleglow_red"};

// clang-format off
const CardScenes SCENES{
    {"Layer1BlockerFtue", [](MiniBoard& board) {
         return sugar(board, {"sandwich_1", nullptr, {"sandwich_toast_A", "toast", "sandwich_glow"}}); }},
    {"layer2PieTinsFtue", sugarOfTwoLayers},
    {"Layer3BlockerFtue", [](MiniBoard& board) { return sugar(board, {"sandwich_3", "sandwich_2", {"toast"}}); }},
    {"muffinObstacleFtue", [](MiniBoard& board) {
         return muffins(board, {"chocoB_06", nullptr, {"bonbon_antic", "bonbon_clear", "bonbon_glow"}}); }},
    {"MuffinLayer2Ftue", [](MiniBoard& board) {
         return muffins(board, {"chocoA_03", "chocoB_06", {"foil_particle_02", "bonbon_trail"}, 1}); }},
    {"IceCubeFtue", iceCubes},
    {"Ice2Ftue", [](MiniBoard& board) { return ice(board, 2); }},
    {"Ice3Ftue", [](MiniBoard& board) { return ice(board, 3); }},
    {"crackerFtue", [](MiniBoard& board) { return tiles(board, {CRACKER_1}); }},
    {"cracker2Ftue", [](MiniBoard& board) { return tiles(board, {CRACKER_2, CRACKER_1}); }},
    {"cracker3Ftue", [](MiniBoard& board) { return tiles(board, {CRACKER_3, CRACKER_2, CRACKER_1}); }},
    {"DirtFTUE", [](MiniBoard& board) { return tiles(board, {{"biscuit_dirt", "dirt3"}}); }},
    {"BiscuitFTUE", [](MiniBoard& board) { return tiles(board, {{"biscuit_1", "capsuleglow_green"}}); }},
    {"popsicleFtue", [](MiniBoard& board) { return buriedTarget(board, "target_rectangle"); }},
    {"GutFtue", [](MiniBoard& board) { return buriedTarget(board, "target_gut_rectangle"); }},
};
// clang-format on

}  // namespace
}  // namespace game
