// The scenes of the cards about pieces that are collected, or that launch, spread or grow other pieces.
#include "features/tutorial/cards/MiniBoard.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/sprites/CountingSprites.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

// ---- launching ----

// A match above the source launches three things over the board. `load` shows the source full or empty.
Script launchThree(MiniBoard& board, rt::DisplayObject& source, const char* thing,
                   rt::Function<void(bool)> load) {
    const Pieces reds = board.pieces("red"), things = board.pieces(thing);
    for (;;) {
        load(true);
        board.initPieces(reds, {{3, 1}, {4, 2}, {5, 2}});
        board.initPiece(source, {4, 3});
        board.initPieces(things, {{4, 3}, {4, 3}, {4, 3}}, Shown::No);
        co_await board.wait();
        co_await board.move(*reds[0], {0, 1});
        board.match(reds);
        load(false);
        board.launch(*things[0], source, {5, 1});
        board.launch(*things[1], source, {5, 3});
        board.launch(*things[2], source, {1, 3});
        co_await board.wait(2);
    }
}

Script fountain(MiniBoard& board) {
    rt::Image* cooler = &board.piece("fountain_red_2");
    return launchThree(board, *cooler, "red", [cooler](bool full) {
        MiniBoard::redraw(*cooler, full ? "fountain_red_2" : "fountain_red_0");
    });
}

Script batteryPack(MiniBoard& board) {
    auto& pack = board.keep<rt::Container>();
    pack.setPivot(CELL_CENTRE);
    pack.addChild(centredImage("batteryPackBlue", CELL_CENTRE));
    auto* batteries = &pack.add<rt::Container>();
    for (const float y : {0.f, 19.5f, 39.5f})
        batteries->addChild(centredImage("bf_blue", {4.5f, y})).setPivot({});
    return launchThree(board, pack, "battery_blue", [batteries](bool full) { batteries->setVisible(full); });
}

Script peanuts(MiniBoard& board) {
    const Pieces peanuts = board.pieces("peanut"), blobs = board.pieces("peanut_butter"),
                 reds = board.pieces("red");
    rt::Image& buttered = *blobs[0];
    for (;;) {
        board.initPieces(peanuts, {{1, 3}, {2, 2}, {1, 1}});
        board.initPieces(reds, {{3, 3}, {4, 2}, {5, 3}});
        board.initPieces(blobs, {{1, 3}, {1, 2}, {1, 1}}, Shown::No);
        buttered.parent()->addChild(buttered);
        co_await board.wait(0.5);
        co_await board.move(*peanuts[1], {-1, 0});
        board.match(peanuts);
        board.launch(*blobs[2], *peanuts[2], {5, 4});
        board.launch(*blobs[1], *peanuts[1], {6, 1});
        co_await board.launch(buttered, *peanuts[0], {4, 3});
        buttered.parent()->setChildIndex(buttered, 0);
        co_await board.move(*reds[1], {0, 1});
        board.match(reds);
        board.match({&buttered});
        co_await board.wait(0.75);
    }
}

Script seeds(MiniBoard& board) {
    static constexpr const char* STAGES[] = {"coffee_2", "coffee_3", "coffee_4"};
    const Pieces fruit = board.pieces("coffee_4"), seeds = board.pieces("coffee_1");
    for (;;) {
        board.redraw(seeds, "coffee_1");
        board.initPieces(fruit, {{1, 3}, {2, 2}, {1, 1}});
        board.initPieces(seeds, {{1, 3}, {1, 2}, {1, 1}}, Shown::No);
        co_await board.wait(0.5);
        co_await board.move(*fruit[1], {-1, 0});
        board.match(fruit, "purple");
        board.launch(*seeds[0], *fruit[0], {4, 3});
        board.launch(*seeds[1], *fruit[1], {3, 1});
        board.launch(*seeds[2], *fruit[2], {2, 2});
        co_await board.wait(2);
        for (const char* stage : STAGES) {
            board.redraw(seeds, stage);
            co_await board.wait(1);
        }
    }
}

// ---- two cells by two ----

Script nachoPlate(MiniBoard& board) {
    auto& plate = board.keep<rt::Container>();
    plate.setPivot(CELL_CENTRE);
    const auto serve = [&plate](int chips) {
        plate.removeChildren();
        BrowniePlateSprite::addChips(plate, chips);
    };
    const rt::Point middle = board.centreOf({3, 2}) + CELL_CENTRE;
    const Pieces reds = board.pieces("red"), greens = board.pieces("green");
    for (;;) {
        serve(8);
        board.initPiece(plate, {3, 2});
        board.initPieces(reds, {{1, 1}, {2, 2}, {2, 3}});
        board.initPieces(greens, {{2, -1}, {2, 0}, {2, 1}}, Shown::Faded);
        co_await board.wait();
        co_await board.move(*reds[0], {1, 0});
        board.match(reds);
        serve(7);
        board.playParticles(middle, {"nacho_yellow"});
        co_await board.wait(0.2);
        co_await board.fall(greens, 2);
        board.match(greens, "green");
        serve(6);
        board.playParticles(middle, {"nacho_orange"});
        co_await board.wait(0.8);
    }
}

Script cake(MiniBoard& board) {
    rt::Image &power = board.piece("red_row_breaker"), &cake = board.piece("bundtCake");
    rt::Image& star = board.piece("bundtCakeStar");
    const Pieces reds = board.pieces("red");
    for (;;) {
        board.initPiece(power, {1, 1}, Shown::No);
        board.initPiece(cake, {4, 2});
        cake.setPosition(cake.position() + CELL_CENTRE);
        board.initPieces(reds, {{3, 1}, {2, 2}, {1, 2}});
        board.redraw(star, "bundtCakeStar");
        board.initPiece(star, {});
        star.setPosition(cake.x(), cake.y() - 0.35f * cake.height());
        co_await board.wait();
        co_await board.move(*reds[0], {0, 1});
        board.match(reds);
        co_await board.wait(0.2);

        board.redraw(star, "bundtCakeStarGlow");
        board.playParticles(star, {"bundtCakeParticles1"});
        const auto trail = Singleton::particleEffects().trail(board.field(), star, {"bundtCakeTrail"});
        co_await board.tween(star, 0.4).position(power.position()).ease(rt::ease::Linear);
        ParticleEffects::removePresetEffects(trail);
        board.hidePiece(star);
        board.showPiece(power);
        board.playParticles(power, {"bundtCakeParticles2"});
        co_await board.wait(1.4);
    }
}

// ---- special kinds of fruit ----

Script bloodOranges(MiniBoard& board) {
    const Pieces reds = board.pieces("red"), slices = board.pieces("blood_orange_slice");
    const Pieces rinds = board.pieces("blood_orange_rind");
    for (;;) {
        board.initPieces(reds, {{5, 1}, {4, 2}, {4, 3}});
        board.initPieces(slices, {{2, 1}, {3, 2}, {3, 3}});
        board.initPieces(rinds, {{3, 1}, {3, 2}, {3, 3}}, Shown::No);
        co_await board.wait();
        co_await board.move(*slices[0], {1, 0});
        board.match(slices);
        board.showPieces(rinds);
        co_await board.wait();
        co_await board.move(*reds[0], {-1, 0});
        board.match(reds);
        board.hidePieces(rinds);
        co_await board.wait();
    }
}

Script dragonFruit(MiniBoard& board) {
    constexpr float SHAKE = 2.5f;
    const Pieces bases = board.pieces("dragon_fruit"), numbers = board.pieces("dragon_fruit_5");
    const Pieces late = {&board.piece("dragon_fruit"), &board.piece("dragon_fruit_3")};
    rt::Image& countdown = *late[1];
    for (;;) {
        board.initPieces(bases, {{1, 2}, {2, 1}, {3, 2}});
        board.initPieces(numbers, {{1, 2}, {2, 1}, {3, 2}});
        board.initPieces(late, {{5, 1}, {5, 1}});
        board.redraw(countdown, "dragon_fruit_3");
        co_await board.wait(1);
        board.move(*numbers[1], {0, 1});
        co_await board.move(*bases[1], {0, 1});
        board.redraw(countdown, "dragon_fruit_2");
        board.hidePieces(numbers);
        board.match(bases);
        co_await board.wait(1.5);

        board.redraw(countdown, "dragon_fruit_1");
        const rt::Point shaken =
            countdown.position() + rt::Point{randomBetween(-SHAKE, SHAKE), randomBetween(-SHAKE, SHAKE)};
        for (rt::Image* part : late)
            board.tween(*part, 0.1).delay(0.1).position(shaken).ease(rt::ease::ExpoInOut).endless();
        for (const double delay : {0.0, 0.2, 0.4}) board.playParticles(shaken, {"dragon_puff"}, delay);
        co_await board.wait();
        for (rt::Image* part : late) {
            rt::stopTweens(*part);
            board.tween(*part, 0.3).scale(0).ease(rt::ease::ExpoInOut);
        }
        board.playOnce("dragonFruit_", 30, countdown.position(), 2);
        co_await board.wait(1);
    }
}

Script doubler(MiniBoard& board) {
    const Pieces tiles = board.pieces("doubler"), reds = board.pieces("red");
    for (;;) {
        board.initBlock(tiles, {1, 2});
        board.initPieces(reds, {{1, 2}, {2, 2}, {3, 1}});
        co_await board.wait();
        co_await board.move(*reds[2], {0, 1});
        board.match(reds);
        for (const rt::Image* tile : tiles) board.showDoubled(*tile);
        co_await board.wait(0.8);
    }
}

const CardScenes SCENES{
    {"CoolerFtue", fountain},          {"BatterySpawnerFTUE", batteryPack}, {"PeanutButterFtue", peanuts},
    {"SeedFruitFtue", seeds},          {"NachoPlateFtue", nachoPlate},      {"DonutFTUE", cake},
    {"BloodOrangeFtue", bloodOranges}, {"dragonfruitFtue", dragonFruit},    {"MatchDoublerFtue", doubler},
};

}  // namespace
}  // namespace game
