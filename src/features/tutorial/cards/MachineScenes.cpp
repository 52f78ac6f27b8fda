// The scenes of the cards about machines, tiles that change or move pieces, surprise boxes, and the boss.
#include "features/tutorial/cards/MachineElements.h"
#include "features/tutorial/cards/MiniBoard.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

Script transMachine(MiniBoard& board) {
    const Pieces oranges = board.pieces("orange", 6), purples = board.pieces("purple", 5);
    const Pieces blues = board.pieces("blue", 5), reds = board.pieces("red", 6);
    rt::Image& seedFruit = board.piece("coffee_4");
    auto& machine = board.keep<TransMachineElementFTUE>();
    auto& molecule = board.keep<TransMachineMoleculeElementFTUE>();
    for (;;) {
        board.initPieces(oranges, {{4, 1}, {0, 0}, {1, 0}, {0, 2}, {1, 2}, {0, 3}});
        board.initPieces(purples, {{4, 0}, {3, 1}, {2, 1}, {3, 0}, {5, 2}});
        board.initPieces(blues, {{5, 0}, {5, 1}, {5, 3}, {0, 1}, {1, 1}});
        board.initPieces(reds, {{2, 2}, {2, 0}, {2, 3}, {1, 3}, {4, 3}, {4, 2}});
        board.initPiece(seedFruit, {3, 2});
        board.initPiece(machine, {3, 3});
        board.initPiece(molecule, {3, 3}, Shown::No);
        machine.showLamps(1);
        molecule.showMolecules(2);
        co_await board.wait();
        machine.showLamps(2);
        co_await board.wait();
        machine.showLamps(0);
        board.showPiece(molecule);
        co_await board.move(molecule, {-1, -1});
        co_await board.swap(*oranges[0], *purples[0]);
        board.match({purples[0], purples[1], purples[2]});
        molecule.showMolecules(1);
        co_await board.wait(2);
    }
}

Script colorChanger(MiniBoard& board) {
    rt::Image &changer = board.piece("color_changer_yellow"), &fruit = board.piece("red");
    for (;;) {
        board.redraw(fruit, "red");
        board.initPieces({&changer, &fruit}, {{3, 2}, {3, 1}});
        co_await board.wait();
        co_await board.move(fruit, {0, 1});
        board.redraw(fruit, "yellow");
        co_await board.wait(1);
    }
}

Script spinner(MiniBoard& board) {
    static constexpr Cell CLOCKWISE[] = {{3, 2}, {4, 2}, {4, 3}, {3, 3}};
    rt::Image &base = board.piece("spinner_base"), &blades = board.piece("spinner");
    rt::Image& lamp = board.piece("spinner_off");
    const Pieces riders = {&board.piece("red"), &board.piece("red"), &board.piece("green"),
                           &board.piece("red")};
    for (rt::Image* part : {&base, &blades, &lamp}) {
        board.initPiece(*part, {4, 3});
        part->setPosition(part->position() - CELL_CENTRE);
    }
    for (int i = 0; i < 4; ++i) board.initPiece(*riders[i], CLOCKWISE[i]);
    co_await board.wait();
    for (int turn = 1;; turn = (turn + 1) % 4) {
        board.redraw(lamp, "spinner_on");
        board.tween(blades, MiniBoard::_transitionSpeed).by(rt::Property::Rotation, rt::PI / 2);
        for (int i = 0; i < 4; ++i)
            board.tween(*riders[i], MiniBoard::_transitionSpeed)
                .position(board.centreOf(CLOCKWISE[(i + turn) % 4]));
        co_await board.wait(turn == 0 ? 0.6 : 0.8);
        board.redraw(lamp, "spinner_off");
        co_await board.wait(0.4);
    }
}

Script spring(MiniBoard& board) {
    rt::Image &top = board.piece("spring_top"), &red = board.piece("red");
    const Pieces blues = board.pieces("blue");
    board.initPieces({&board.piece("spring_base"), &top, &board.piece("spring_target")},
                     {{1, 2}, {1, 2}, {5, 2}});
    for (;;) {
        board.redraw(top, "spring_top");
        board.initPiece(red, {1, 2});
        board.initPieces(blues, {{3, 3}, {4, 2}, {5, 3}});
        co_await board.wait(0.5);
        co_await board.move(*blues[1], {0, 1});
        board.match(blues, "blue");
        co_await board.wait();
        board.redraw(top, "spring_top_glow");
        board.tween(top, 0.75).scale(1.3f).ease(rt::ease::elastic(rt::ease::Out, 1.2f, 0.2f));
        board.tween(top, 0.25).delay(0.75).scale(1).ease(rt::ease::steps(3));
        board.move(red, {4, 0});
        board.tween(red, 0.3).scale(1.5f).ease(rt::ease::SineInOut).repeat(1).yoyo();
        co_await board.wait(1.2);
    }
}

Script swapper(MiniBoard& board) {
    const Pieces spirals = board.pieces("piece_swapper_spiral", 2);
    const Pieces riders = {&board.piece("red"), &board.piece("green")};
    board.initPieces(board.pieces("piece_swapper", 2), {{2, 2}, {5, 2}});
    board.initPieces(spirals, {{2, 2}, {5, 2}});
    board.initPieces(riders, {{2, 2}, {5, 2}});
    for (rt::Image* spiral : spirals) {
        board.tween(*spiral, 3).rotation(2 * rt::PI).ease(rt::ease::Linear).endless();
        rt::FrameClip& dust = board.effects().addChild(clipOf("spaceSwapperParticles", 30));
        board.centerPivot(dust);
        dust.setPosition(spiral->position());
        dust.setScale(4);
        dust.play();
    }
    const auto whirlTo = [&](float scale) {
        for (rt::Image* rider : riders)
            board.tween(*rider, 0.25).by(rt::Property::Rotation, rt::PI).scale(scale).ease(rt::ease::Linear);
    };
    co_await board.wait();
    for (;;) {
        whirlTo(0);
        co_await board.wait(0.25);
        const rt::Point first = riders[0]->position();
        riders[0]->setPosition(riders[1]->position());
        riders[1]->setPosition(first);
        whirlTo(1);
        co_await board.wait(0.75);
    }
}

Script spinachCannon(MiniBoard& board) {
    constexpr float SHAKE = 0.07f;
    rt::Image &cannon = board.piece("spinach_cannon"), &bomb = board.piece("red_bomb_breaker");
    rt::Image &yellow = board.piece("yellow"), &green = board.piece("green");
    const Pieces reds = board.pieces("red"), purples = board.pieces("purple"),
                 leaves = board.pieces("spinach");
    for (;;) {
        board.initPieces({&cannon, &yellow, &green}, {{1, 3}, {2, 2}, {3, 2}});
        board.initPieces(reds, {{2, 1}, {6, 1}, {5, 4}});
        board.initPiece(bomb, {2, 1}, Shown::No);
        board.initPieces(purples, {{3, 1}, {3, 3}, {4, 2}});
        board.initPieces(leaves, {{1, 3}, {1, 3}, {1, 3}}, Shown::No);
        co_await board.wait();
        cannon.setRotation(-SHAKE);
        co_await board.tween(cannon, 0.05).rotation(SHAKE).ease(rt::ease::SineInOut).repeat(6).yoyo();
        cannon.setRotation(0);

        for (rt::Image* leaf : leaves) leaf->setScale(0.1f);
        board.launch(*leaves[0], cannon, {2, 1}, 0.6);
        board.launch(*leaves[1], cannon, {6, 1}, 0.6);
        board.launch(*leaves[2], cannon, {5, 4}, 0.6);
        co_await board.wait(0.9);
        co_await board.swap(green, *purples[2]);
        board.match(purples, "purple");
        co_await board.wait(0.2);
        board.hidePiece(*leaves[0]);
        board.match({reds[0]});
        board.showPiece(bomb);
        co_await board.wait(1.5);
    }
}

Script surpriseBoxes(MiniBoard& board) {
    const Pieces reds = board.pieces("red"), boxes = board.pieces("sbox_1");
    rt::Image& prize = board.piece("blue_row_breaker");
    const auto showLayers = [&](int ofTheTopOne) {
        for (int i = 0; i < 3; ++i) board.redraw(*boxes[i], "sbox_" + std::to_string(ofTheTopOne + i));
    };
    for (;;) {
        showLayers(1);
        board.initPieces(reds, {{4, 1}, {3, 2}, {3, 3}});
        board.initPieces(boxes, {{2, 1}, {2, 2}, {2, 3}});
        board.initPiece(prize, {2, 1}, Shown::No);
        co_await board.wait();
        co_await board.move(*reds[0], {-1, 0});
        board.match(reds);
        showLayers(0);
        rt::FrameClip& jack = board.playOnce("surpriseBox_", 15, prize.position() - rt::Point{0, 16}, 1);
        jack.alignPivot(0.5f, 1);
        co_await board.wait(jack.seconds());
        board.redraw(*boxes[0], "surpriseBoxOpen");
        board.playParticles(prize, {"confettiGreen", "confettiPink", "confettiBlue", "confettiSmoke"});
        board.showPiece(prize);
        co_await board.wait(2);
    }
}

Script bossTiles(MiniBoard& board) {
    const Pieces tiles = board.pieces("controllable_tile_boss", 9), won(tiles.begin() + 3, tiles.end());
    const Pieces reds = board.pieces("red"), purples = board.pieces("purple");
    for (;;) {
        board.redraw(won, "controllable_tile_boss");
        board.initBlock(tiles, {2, 1});
        board.initPieces(purples, {{3, 2}, {2, 3}, {4, 3}});
        board.initPieces(reds, {{2, 2}, {4, 2}, {3, 3}});
        co_await board.wait();
        co_await board.swap(*reds[2], *purples[0]);
        board.match(reds);
        board.match(purples, "purple");
        double turning = 0;
        for (const rt::Image* tile : won)
            turning = board.playOnce("userTile_", 8, tile->position(), 2).seconds();
        co_await board.wait(turning);
        board.redraw(won, "controllable_tile_user");
        co_await board.wait(1.5 - turning);
    }
}

Script boardBlast(MiniBoard& board) {
    static constexpr const char* _piecesOrder[] = {
        "blue",   "red",    "yellow", "purple", "blue",   "yellow",  //
        "yellow", "green",  "blue",   "green",  "green",  "purple",  //
        "purple", "green",  "orange", "yellow", "yellow", "purple",  //
        "orange", "purple", "purple", "green",  "yellow", "blue"};
    Pieces all;
    for (const char* color : _piecesOrder) all.push_back(&board.piece(color));
    for (int i = 0; i < std::ssize(all); ++i) board.initPiece(*all[i], {i % 6, i / 6});
    const rt::Rect area = board.area();
    co_await board.arrival();
    for (;;) {
        rt::Image& flier =
            board.effects().addChild(centredImage("captain_tidal_fly", {area.right(), area.center().y}));
        flier.setScale(0.5f);
        flier.setAlpha(0);
        board.tween(flier, 0.5).alpha(1);
        board.tween(flier, 0.25).delay(1.5).alpha(0);
        co_await board.tween(flier, 2).x(-flier.width() / 2).ease(rt::ease::Linear);
        flier.removeFromParent();

        const double blast = board.playOnce("lastResortExplode_0", 10, area.center(), 4).seconds();
        for (rt::Image* piece : all)
            board.after(0.7 + randomBetween(0, 0.33f), [board = &board, piece] { board->match({piece}); });
        co_await board.wait(blast + 1);
        board.showPieces(all);
    }
}

const CardScenes SCENES{
    {"TransMachineFtue", transMachine}, {"colorChangerFtue", colorChanger},
    {"SpinnerFtue", spinner},           {"LauncherFtue", spring},
    {"PieceSwapperFTUE", swapper},      {"SpinachCannonFtue", spinachCannon},
    {"SurpriseBoxFtue", surpriseBoxes}, {"bossFtue", bossTiles},
    {"CaptainTidalFTUE", boardBlast},
};

}  // namespace
}  // namespace game
