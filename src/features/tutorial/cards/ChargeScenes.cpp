// The scenes of the cards about elements that are charged by matches, and then go off.
#include "features/tutorial/cards/MiniBoard.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/effects/GameEffectManager.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

// Three pieces that wait unseen at the top of column 3, and fall into its rows 1 to 3.
struct Refill {
    Refill(MiniBoard& board, const char* color) : board(board), color(color), pieces(board.pieces(color)) {}

    void place() const { board.initPieces(pieces, {{3, 0}, {3, -1}, {3, -2}}, Shown::Faded); }
    Script fallAndMatch() const {
        co_await board.fall(pieces, 3);
        board.match(pieces, color);
    }

    MiniBoard& board;
    const char* color;
    Pieces pieces;
};

// A swap and two refills make three matches in column 3. The charged element is to the left, and has three
// targets.
struct ThreeMatches {
    ThreeMatches(MiniBoard& board, const char* upperRight)
        : board(board), purples(board.pieces("purple")),
          green(board.piece("green")), targets{&board.piece("red"), &board.piece(upperRight),
                                               &board.piece("red")},
          greens(board, "green"), blues(board, "blue") {}

    void place() const {
        board.initPieces(targets, {{2, 1}, {4, 1}, {4, 3}});
        board.initPiece(green, {3, 2});
        board.initPieces(purples, {{3, 1}, {3, 3}, {4, 2}});
        greens.place();
        blues.place();
    }
    Script swapAndMatch() const {
        co_await board.wait();
        co_await board.swap(green, *purples[2]);
        board.match(purples, "purple");
    }
    Script replaceTargetsBy(const Pieces& prizes) const {
        board.showPieces(prizes);
        for (int i = 0; i < 3; ++i) board.tween(*prizes[i], 0.4).position(targets[i]->position());
        co_await board.wait(0.4);
        board.hidePieces(targets);
        co_await board.wait();
    }

    MiniBoard& board;
    Pieces purples;
    rt::Image& green;
    Pieces targets;
    Refill greens, blues;
};

// During the card's first page, only the first match is shown.
Script firecracker(MiniBoard& board) {
    static constexpr rt::Name FUSE[] = {"m80_fuseglow_smoke",          "m80_fuseglow_ember",
                                        "m80_fusespark_sparks_yellow", "m80_fusespark_glow_white",
                                        "m80_fusespark_glow_yellow",   "m80_fusespark_glow_orange"};
    const ThreeMatches scene(board, "yellow");
    rt::Image &body = board.piece("M80_1"), &icon = board.piece("M80_icon_rocket");
    const Pieces bombs = {&board.piece("red_bomb_breaker"), &board.piece("yellow_bomb_breaker"),
                          &board.piece("red_bomb_breaker")};
    const auto show = [&](const char* bodyTexture, const char* iconTexture) {
        board.redraw(body, bodyTexture);
        board.redraw(icon, iconTexture);
    };
    const auto lightFuse = [&](rt::Point at) {
        board.removeEmitters(FUSE);
        board.addEmitters(FUSE, body.position() - CELL_CENTRE + at);
    };
    for (;;) {
        show("M80_1", "M80_icon_rocket");
        board.removeEmitters(FUSE);
        board.initPieces({&body, &icon}, {{2, 2}, {2, 2}});
        scene.place();
        board.initPieces(bombs, {{2, 3}, {2, 3}, {2, 3}}, Shown::No);
        co_await scene.swapAndMatch();
        show("M80_2", "M80_icon_rainbow");
        lightFuse({49, 12});
        const bool goesOn = board.page > 0;
        co_await board.wait();
        if (!goesOn) continue;

        co_await scene.greens.fallAndMatch();
        show("M80_3", "M80_icon_battery");
        lightFuse({38, 6});
        co_await board.wait();
        co_await scene.blues.fallAndMatch();
        show("M80_4", "M80_icon_powerup");
        co_await board.wait();
        board.hidePieces({&body, &icon});
        board.removeEmitters(FUSE);
        co_await scene.replaceTargetsBy(bombs);
    }
}

class BlinkingBox : public rt::Image {
public:
    double _toggleSpeed = 0;

    void startToggle(double delay) {
        _next = after(delay, [this] {
            MiniBoard::redraw(*this, std::exchange(_off, !_off) ? "pb_blaster_on" : "pb_blaster_off");
            startToggle(_toggleSpeed);
        });
    }
    void stopToggle() { _next.cancel(); }

private:
    bool _off = false;
    rt::Handle _next;
};

Script prizeBox(MiniBoard& board) {
    constexpr float TILT = 0.052333f;
    const ThreeMatches scene(board, "yellow");
    auto& box = board.keep<BlinkingBox>();
    rt::Image& bystander = board.piece("yellow");
    const Pieces prizes = {&board.piece("red_row_breaker"), &board.piece("blue_bomb_breaker"),
                           &board.piece("green_x_breaker")};
    for (;;) {
        board.redraw(box, "pb_blaster");
        board.initPieces({&bystander, &box}, {{2, 2}, {2, 3}});
        scene.place();
        board.initPieces(prizes, {{2, 3}, {2, 3}, {2, 3}}, Shown::No);
        co_await scene.swapAndMatch();
        board.redraw(box, "pb_blaster_off");
        box._toggleSpeed = 0.3;
        box.startToggle(0.5);
        co_await board.wait(1);
        co_await scene.greens.fallAndMatch();
        box.setRotation(TILT);
        board.tween(box, 0.1).rotation(-TILT).endless();
        box._toggleSpeed = 0.15;
        co_await board.wait(1);
        co_await scene.blues.fallAndMatch();
        box.stopToggle();
        board.redraw(box, "pb_blaster_on");
        co_await board.wait(1);
        board.hidePiece(box);
        co_await scene.replaceTargetsBy(prizes);
    }
}

void throwChocolate(MiniBoard& board, rt::Point from, rt::Point to) {
    rt::Image& drop = board.effects().addChild(centredImage("cloningMachingParticle", from));
    drop.setScale(0.5f);
    Singleton::particleEffects().trail(board.field(), drop, {"cloningMachineTrail"});
    board.tween(drop, 0.125).delay(0.5).scale(0.75f).endless().yoyo();
    board.tween(drop, 1).position(to).then(removalOf(drop));
    board.playParticles(to, {"cloningMachineCurrent"}, 1);
}

Script chocolateFountain(MiniBoard& board) {
    const ThreeMatches scene(board, "red");
    rt::Image &fountain = board.piece("cloning_machine_1"), &bystander = board.piece("yellow");
    const Pieces marks = board.pieces("cloning_machine_effect");
    Pieces rings;
    for (int i = 0; i < 3; ++i) {
        rt::FrameClip& ring = board.effects().addChild(clipOf("cloningMachineRings_", 30));
        board.centerPivot(ring);
        board.initPiece(ring, {2, 3});
        ring.setScale(2);
        ring.setRotation(1.05f * float(i));
        ring.setCurrentFrame(5 * i % ring.numFrames());
        ring.play();
        rings.push_back(&ring);
    }
    const auto charge = [&](int stage, const Pieces& matched) {
        board.redraw(fountain, "cloning_machine_" + std::to_string(stage));
        for (int i = 0; i < 3; ++i) rings[i]->setVisible(i < stage);
        for (const rt::Image* piece : matched) board.showDoubled(*piece);
    };
    for (;;) {
        charge(1, {});
        board.initPieces({&bystander, &fountain}, {{2, 2}, {2, 3}});
        fountain.setScale(1.1f);
        scene.place();
        board.initPieces(marks, {{2, 1}, {4, 1}, {4, 3}}, Shown::No);
        co_await scene.swapAndMatch();
        charge(2, scene.purples);
        co_await board.wait(0.2);
        co_await scene.greens.fallAndMatch();
        charge(3, scene.greens.pieces);
        co_await board.wait(0.2);
        co_await scene.blues.fallAndMatch();
        charge(1, scene.blues.pieces);
        co_await board.wait(0.2);
        board.playParticles(fountain, {"cloningMachineEnergy"});
        co_await board.wait(1.5);
        for (const rt::Image* target : scene.targets)
            throwChocolate(board, fountain.position(), target->position());
        co_await board.wait(1);
        board.showPieces(marks);
        co_await board.wait(1);
    }
}

void playBubbles(MiniBoard& board, std::string_view color, rt::Point corner) {
    static constexpr struct {
        std::string_view color;
        rt::Name bubbles, burst;
        rt::Point at;
    } SLICES[] = {
        {"red", "colorShotRedBubbles", "colorShotRedBurst", {20, 19}},
        {"blue", "colorShotBlueBubbles", "colorShotBlueBurst", {49, 19}},
        {"yellow", "colorShotYellowBubbles", "colorShotYellowBurst", {20, 53}},
        {"green", "colorShotGreenBubbles", "colorShotGreenBurst", {49, 53}},
        {"purple", "colorShotVioletBubbles", "colorShotVioletBurst", {49, 37}},
        {"orange", "colorShotOrangeBubbles", "colorShotOrangeBurst", {35, 37}},
    };
    for (const auto& slice : SLICES)
        if (slice.color == color) board.playParticles(corner + slice.at, {slice.bubbles, slice.burst});
}

Script colorPie(MiniBoard& board) {
    auto& pie = board.keep<rt::Container>();
    const auto fill = [&](std::string_view color) {
        pie.addChild(centredImage(std::string("rainbow_maker_").append(color).append("_5")))
            .setSize(CELL, CELL);
        playBubbles(board, color, pie.position() - CELL_CENTRE);
    };
    const Pieces greens = board.pieces("green");
    const Refill refills[] = {{board, "blue"}, {board, "red"}, {board, "yellow"}, {board, "orange"}};
    for (;;) {
        pie.removeChildren();
        pie.addChild(centredImage("rainbow_maker_bg_5")).setSize(CELL, CELL);
        board.initPiece(pie, {4, 2});
        board.initPieces(greens, {{3, 1}, {2, 2}, {3, 3}});
        for (const Refill& refill : refills) refill.place();
        co_await board.wait(1);
        co_await board.move(*greens[1], {1, 0});
        board.match(greens, "green");
        fill("green");
        co_await board.wait(0.2);
        for (const Refill& refill : refills) {
            co_await refill.fallAndMatch();
            fill(refill.color);
            co_await board.wait(0.2);
        }
        board.hidePiece(pie);
        Singleton::gameEffectManager().rainbowBurst(board.floor(), pie.position());
        co_await board.wait(1);
    }
}

const CardScenes SCENES{
    {"CherryBombFTUE", firecracker},
    {"PrizeBoxFTUE", prizeBox},
    {"ChocolateFountainFtue", chocolateFountain},
    {"colorPieFtue", colorPie},
};

}  // namespace
}  // namespace game
