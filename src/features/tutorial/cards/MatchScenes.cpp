// The scenes of the cards about matches, and about the special pieces that matches make.
#include "features/tutorial/cards/MiniBoard.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

using rt::Script;
using Pieces = MiniBoard::Pieces;
using Shown = MiniBoard::Shown;

constexpr Cell DOWN{0, 1}, LEFT{-1, 0}, RIGHT{1, 0};

Script matchOfThree(MiniBoard& board) {
    const Pieces reds = board.pieces("red");
    for (;;) {
        board.initPieces(reds, {{2, 1}, {3, 2}, {4, 2}});
        co_await board.wait();
        co_await board.move(*reds[0], DOWN);
        for (rt::Image* red : reds) {
            board.match({red});
            co_await board.wait(red == reds.back() ? 0.6 : 0.1);
        }
    }
}

// Moves the first piece, then turns all of them into the result.
Script makeSpecial(MiniBoard& board, const Pieces& pieces, Cell move, const char* color, rt::Image& result) {
    co_await board.wait();
    co_await board.move(*pieces[0], move);
    board.match(pieces, color);
    board.showPiece(result);
}

Script lineOfFour(MiniBoard& board) {
    const Pieces greens = board.pieces("green", 4);
    rt::Image& result = board.piece("green_column_breaker");
    for (bool across = true;; across = !across) {
        if (across)
            board.initPieces(greens, {{3, 1}, {1, 2}, {2, 2}, {4, 2}});
        else
            board.initPieces(greens, {{2, 2}, {3, 0}, {3, 1}, {3, 3}});
        board.redraw(result, across ? "green_column_breaker" : "green_row_breaker");
        board.initPiece(result, {3, 2}, Shown::No);
        const Cell move = across ? DOWN : RIGHT;
        co_await makeSpecial(board, greens, move, "green", result);
        co_await board.wait();
        board.hidePiece(result);
        co_await board.wait();
    }
}

Script squareOfFour(MiniBoard& board) {
    constexpr double FLIGHT = 1.75 * MiniBoard::_transitionSpeed;
    constexpr float NOSE = -rt::PI / 4;  // the rocket is drawn pointing up and right
    const Pieces purples = board.pieces("purple", 4);
    rt::Image &target = board.piece("purple"), &rocket = board.piece("purple_rocket");
    for (;;) {
        board.redraw(target, "purple");
        board.initPieces(purples, {{2, 1}, {2, 3}, {3, 2}, {3, 3}});
        board.initPiece(target, {5, 1});
        board.initPiece(rocket, {2, 2}, Shown::No);
        co_await makeSpecial(board, purples, DOWN, "purple", rocket);

        rocket.setScale(0.5f);
        rocket.setRotation((target.position() - rocket.position()).angle() - NOSE);
        board.tween(rocket, FLIGHT).position(target.position()).rotation(rt::PI);
        board.tween(rocket, FLIGHT / 2).scale(2.5f);
        co_await board.tween(rocket, FLIGHT / 2).delay(FLIGHT / 2).scale(1);
        board.redraw(target, "purple_row_breaker");
        board.hidePiece(rocket);
        board.playParticles(target, {"fireburst_orange", "fireburst_yellow"});
        co_await board.wait(1.4);
    }
}

Script shapeOfFive(MiniBoard& board) {
    const Pieces reds = board.pieces("red", 5);
    rt::Image& result = board.piece("red_x_breaker");
    for (;;) {
        board.initPieces(reds, {{5, 2}, {4, 3}, {4, 1}, {3, 2}, {2, 2}});
        board.initPiece(result, {4, 2}, Shown::No);
        co_await makeSpecial(board, reds, LEFT, "red", result);
        co_await board.wait();
    }
}

Script lineOfFive(MiniBoard& board) {
    const Pieces greens = board.pieces("green", 5);
    rt::Image& result = board.piece("rainbow");
    for (;;) {
        board.initPieces(greens, {{3, 1}, {1, 2}, {2, 2}, {4, 2}, {5, 2}});
        board.initPiece(result, {3, 2}, Shown::No);
        co_await makeSpecial(board, greens, DOWN, "green", result);
        co_await board.wait(1);
    }
}

void flashStripe(MiniBoard& board, std::string_view texture, const rt::Image& piece, float rotation) {
    rt::Image& stripe = board.floor().addChild(centredImage(texture, piece.position()));
    stripe.setRotation(rotation);
    stripe.setScale(1.35f, 0.02f);
    board.tween(stripe, 0.4).scaleY(2).ease(rt::ease::QuadIn);
    board.tween(stripe, 0.2).delay(0.4).scaleY(3).alpha(0).then(removalOf(stripe));
}

Script twoSpecials(MiniBoard& board) {
    rt::Image &green = board.piece("green_column_breaker"), &red = board.piece("red_row_breaker");
    for (;;) {
        board.initPieces({&green, &red}, {{4, 2}, {3, 2}});
        co_await board.wait();
        co_await board.move(red, RIGHT);
        board.hidePieces({&green, &red});
        flashStripe(board, "stripe_green", green, 0);
        flashStripe(board, "stripe_red", red, rt::PI / 2);
        co_await board.wait();
    }
}

const CardScenes SCENES{
    {"simpleMatchFtue", matchOfThree}, {"lineMatchFtue", lineOfFour},    {"squareMatchFtue", squareOfFour},
    {"xMatchFtue", shapeOfFive},       {"rainbowMatchFtue", lineOfFive}, {"CombinePowerupsFTUE", twoSpecials},
};

}  // namespace
}  // namespace game
