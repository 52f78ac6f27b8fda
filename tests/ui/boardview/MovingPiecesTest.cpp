/*
 * Sets off the effects that run after a move, without a move, and looks at the pieces while they
 * travel. The model has already changed by then, so a cell's sprite can still be on its way there.
 */
#include "ui/boardview/OnScreen.h"

using namespace game;

namespace {

struct MovingPieces : test::OnScreen {
    void act(rt::Name manager, double seconds) {
        game().doPostMoveEffect(manager);
        ground.wait(seconds);
    }
};

TEST_F(MovingPieces, what_leaves_a_belt_comes_in_at_its_other_end_in_step_with_the_rest) {
    board("rgby")
        .where('>', "conveyor_belt", {}, "right")
        .where('S', "conveyor_belt_wrap_start", {}, 1)
        .where('E', "conveyor_belt_wrap_end", {}, 1)
        .tiles(">>>>")
        .tiles("E..S");
    show();
    const GameSprite &first = spriteAt(0, 0), &last = spriteAt(3, 0);
    act(SpecialObjectManager::CONVEYOR_BELT, 0.1);
    // The last piece already belongs to column 0 and enters from the left, one cell of 68 behind
    // the first.
    EXPECT_LT(last.x(), view().centreOf({0, 0}).x);
    EXPECT_NEAR(first.x() - last.x(), 68, 1);
    expectSpritesToAgreeWithTheModel();
}

TEST_F(MovingPieces, a_spring_throws_its_piece_in_an_arc_onto_its_target) {
    board("rgb")
        .where('J', "spring", {}, 1)
        .where('T', "spring_target", {}, 1)
        .where('<', "conveyor_belt", {}, "left")
        .tiles("J<<")
        .tiles("..T");
    show();
    const GameSprite& thrown = spriteAt(0, 0);
    act(SpecialObjectManager::CONVEYOR_BELT, 0.2);
    // The sprite is hidden while its picture flies through the effects container.
    EXPECT_EQ(thrown.alpha(), 0);
    EXPECT_LT(view().effectsContainer().localBounds().center().y, view().centreOf({0, 0}).y - 10);
    settle();
    // Compares addresses, because the same sprite must land and not a new one.
    EXPECT_EQ(&spriteAt(2, 0), &thrown);
    expectSpritesToAgreeWithTheModel();
}

TEST_F(MovingPieces, creep_swells_up_and_the_board_waits_for_it) {
    board("Yg").where('Y', "yogurt");
    show();
    act(SpecialObjectManager::CREEP, 0.08);
    // The new piece is still small.
    EXPECT_LT(spriteAt(1, 0).pictures().scale(), 0.5f);
    ground.wait(0.25);
    EXPECT_TRUE(game().board().isShowingPass());
    expectSpritesToAgreeWithTheModel();
}

}  // namespace
