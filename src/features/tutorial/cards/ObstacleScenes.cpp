// The scenes of the cards about walls, cages, and elements that react to a match beside them.
#include "features/tutorial/cards/MiniBoard.h"
#include "runtime/text/TextField.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

// ---- walls ----

void bump(MiniBoard& board, rt::Image& piece, float towards) {
    constexpr double LEG = 0.195;
    board.tween(piece, LEG).x(piece.x() + towards * CELL / 5).repeat(3).yoyo();
    board.tween(piece, LEG / 2).delay(LEG / 2).scale(0.7f, 1.3f).repeat(3).yoyo().repeatDelay(LEG / 2);
}

// Pieces cannot be swapped through a wall, but they match through it.
struct WallScene {
    WallScene(MiniBoard& board, const char* wall)
        : board(board), greens(board.pieces("green")), oranges(board.pieces("orange")),
          walls(board.pieces(wall)) {}

    void place() const {
        board.initPieces(greens, {{2, 3}, {3, 2}, {2, 1}});
        board.initPieces(oranges, {{2, 2}, {3, 1}, {4, 1}});
        board.initPieces(walls, {{3, 3}, {3, 2}, {3, 1}});
        for (rt::Image* wall : walls) wall->setX(wall->x() - HALF_CELL);
    }
    Script play() const {
        co_await board.wait();
        bump(board, *oranges[0], 1);
        bump(board, *greens[1], -1);
        co_await board.wait(1);
        co_await board.swap(*oranges[0], *greens[2]);
        board.match(oranges, "orange");
    }

    MiniBoard& board;
    Pieces greens, oranges, walls;
};

Script thinWall(MiniBoard& board) {
    const WallScene scene(board, "pipe");
    for (;;) {
        scene.place();
        co_await scene.play();
        co_await board.wait();
    }
}

Script vine(MiniBoard& board) {
    const WallScene scene(board, "vine_005");
    rt::Image &pumpkin = board.piece("pumpkin"), &cut = *scene.walls[2];
    rt::FrameClip& regrowth = board.clip("vine_00", 30);
    for (;;) {
        scene.place();
        board.initPiece(pumpkin, {2, 4});
        board.initPiece(regrowth, {}, Shown::No);
        regrowth.setPosition(cut.position());
        co_await scene.play();
        board.hidePiece(cut);
        co_await board.wait(1.2);
        co_await board.revealAnimation(regrowth);
        co_await board.wait();
    }
}

// ---- cages ----

Script cage(MiniBoard& board) {
    const Pieces reds = board.pieces("red");
    rt::Image& net = board.piece("cageClock");
    for (;;) {
        board.initPieces(reds, {{5, 1}, {4, 2}, {3, 2}});
        board.initPiece(net, {4, 2});
        co_await board.wait();
        co_await board.move(*reds[0], {0, 1});
        board.match({reds[0], reds[2], &net});
        co_await board.wait();
    }
}

// The pointer and the number of a cage's dial.
class Dial : public rt::Container {
public:
    void show(int count) {
        const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86),
                                    .size = 18,
                                    .color = 0x5a2a0a};
        removeChildren();
        addChild(centredImage("cageClock" + std::to_string(count)));
        auto& number = add<rt::TextField>(CELL, 30.f, std::to_string(count), format);
        number.alignPivot();
        number.setY(18);
    }
};

Script timelock(MiniBoard& board) {
    const Pieces reds = board.pieces("red"), caged = board.pieces("red");
    const Pieces cages = board.pieces("cageClock");
    Dial* const dials[] = {&board.keep<Dial>(), &board.keep<Dial>(), &board.keep<Dial>()};
    for (;;) {
        board.initPieces(reds, {{3, 0}, {4, 1}, {4, 2}});
        board.initBlock(caged, {2, 3});
        board.initBlock(cages, {2, 3});
        for (int i = 0; i < 3; ++i) {
            board.initPiece(*dials[i], {2 + i, 3});
            dials[i]->show(1 + i);
        }
        co_await board.wait();
        co_await board.move(*reds[0], {1, 0}).ease(rt::ease::Linear);
        board.match(reds);
        dials[2]->show(2);
        co_await board.wait();

        for (Dial* dial : dials) dial->show(1);
        board.hidePiece(*dials[0]);
        board.hidePiece(*cages[0]);
        const rt::Point opened = cages[0]->position();
        board.playParticles(opened, {"timeLock_spack", "timeLock_glow"});
        board.playParticles(opened, {"02_orange_glow_L", "02_orange_glow_R"}, 0.2);
        board.playParticles(opened, {"timeLock_pieces", "timeLock_puff"}, 0.23);
        co_await board.wait(2);
    }
}

// ---- elements that react to a match ----

Script bees(MiniBoard& board) {
    const Pieces honey = board.pieces("bee_trans_0011"), bees = board.pieces("bee_static");
    const Pieces purples = board.pieces("purple");
    rt::Image& odd = board.piece("red");
    for (;;) {
        board.initBlock(honey, {3, 3}, Shown::No);
        board.initPieces(bees, {{3, 3}, {4, 3}, {5, 2}});
        board.initPieces(purples, {{3, 2}, {4, 2}, {5, 1}});
        board.initPiece(odd, {5, 3});
        co_await board.wait();
        co_await board.swap(odd, *bees[2]);
        for (rt::Image* bee : bees) board.tween(*bee, 0.25).scale(0);
        board.showPieces(honey);
        board.move(odd, {0, 1});
        co_await board.fall(purples, 1);
        co_await board.swap(odd, *purples[2]);
        board.match(purples, "purple");
        board.match(honey, "yellow");
        co_await board.move(odd, {0, 1});
    }
}

Script cows(MiniBoard& board) {
    const Pieces reds = board.pieces("red"), cows = board.pieces("cow");
    for (;;) {
        board.initPieces(reds, {{5, 1}, {4, 2}, {4, 3}});
        board.initPieces(cows, {{3, 1}, {3, 2}, {3, 3}});
        co_await board.wait();
        co_await board.move(*reds[0], {-1, 0});
        board.match(reds);
        for (const rt::Image* cow : cows) board.explodePiece(*cow, "cow");
        co_await board.wait(1);
    }
}

Script splasher(MiniBoard& board) {
    static constexpr const char* COLORS[] = {"green", "orange", "purple", "yellow"};
    rt::Image& splasher = board.piece("splasher_red");
    const Pieces blues = board.pieces("blue"), neighbours = board.pieces("red", 4);
    for (;;) {
        board.initPiece(splasher, {2, 2});
        board.initPieces(blues, {{3, 2}, {4, 1}, {5, 2}});
        board.initPieces(neighbours, {{1, 1}, {1, 3}, {3, 3}, {3, 1}});
        for (int i = 0; i < 4; ++i) board.redraw(*neighbours[i], COLORS[i]);
        co_await board.wait();
        co_await board.move(*blues[1], {0, 1});
        board.match(blues, "blue");
        co_await board.tween(splasher, 0.1).scale(0.2f);
        co_await board.tween(splasher, 0.2).scale(1.8f, 1.2f);
        co_await board.tween(splasher, 0.1).scale(1);

        board.match({&splasher});
        double splashing = 0;
        for (int eighths = 1; eighths < 8; eighths += 2) {
            rt::FrameClip& splash = board.playOnce("Splasher_", 30, splasher.position(), 2);
            splash.setTint(juiceColorOf(Color::RED));
            splash.alignPivot(0.5f, 1);
            splash.setRotation(float(eighths) * rt::PI / 4);
            splashing = splash.seconds();
        }
        co_await board.wait(splashing);
        board.redraw(neighbours, "red");
        co_await board.wait(1.2 - splashing);
    }
}

Script creep(MiniBoard& board) {
    rt::Image &cup = board.piece("whipped_cream_1"), &creep = board.piece("whipped_cream_2");
    rt::FrameClip& spreading = board.clip("whippedcream_tile_", 16);
    const Pieces blues = board.pieces("blue");
    for (;;) {
        board.initPiece(cup, {1, 2});
        board.initPiece(creep, {2, 2}, Shown::No);
        board.initExplosion(spreading, {2, 2}, Shown::No);
        board.initPieces(blues, {{3, 2}, {4, 1}, {5, 2}});
        co_await board.wait(0.5);
        co_await board.revealAnimation(spreading);
        board.removeAnimation(spreading);
        board.showPiece(creep);
        co_await board.move(*blues[1], {0, 1});
        board.match(blues, "blue");
        board.match({&creep}, "purple");
        co_await board.wait(1.2);
    }
}

const CardScenes SCENES{
    {"ThinWallFtue", thinWall},     {"VineFtue", vine},        {"netObstacleFtue", cage},
    {"TimelockFtue", timelock},     {"cowObstacleFtue", cows}, {"SplasherObstacleFtue", splasher},
    {"beeHoneyObstacleFtue", bees}, {"JamFtue", creep},
};

}  // namespace
}  // namespace game
