/*
 * Plays moves on a board that is drawn on a stage, and checks what can be seen and heard while the
 * rules run. A case lays out a board from a picture, shows it, swipes or taps through the touch
 * input, and lets the clock run for a set time before it looks at sprites, texts, pixels or
 * sounds. Moments in mid-move are hit by waiting for exact times, so a changed duration in an
 * animation can fail a case here. Many cases end by settling and comparing the sprites with the
 * model, which also finds effects that were left behind.
 */
#include "runtime/clock/FrameClock.h"
#include "runtime/display/FrameClip.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/OnScreen.h"
#include "ui/boardview/animation/LaunchTween.h"
#include "ui/boardview/effects/EndGameBonusEffect.h"
#include "ui/boardview/effects/GameEffectManager.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;
using testing::Contains;

namespace {

// Rows in a picture are written from the top down while y counts from the bottom. The row passed
// in is the fourth of eight, which makes it y = 4, and with nine columns the board has 72 pieces.
struct BoardOnScreen : OnScreen {
    // Sets a full board, with `row` at y = 4. The other rows have no matches.
    TestBoard& withRow(const std::string& row) {
        return board("gbypogbyp/ypogbypog/ogbypogby/" + row + "/pogbypogb/gbypogbyp/ypogbypog/ogbypogby")
            .randomRefill();
    }
    // Measures the inner container and not the sprite itself. Nudges and hints move what is inside
    // a sprite while its position stays in the cell, so position() alone would not show them.
    rt::Point shownAt(const GameSprite& sprite) {
        return sprite.spriteContainer().localTo(view(), CELL_CENTRE);
    }
};

TEST_F(BoardOnScreen, a_swipe_moves_the_pieces_in_the_next_frame_and_they_burst_without_a_number) {
    board("grb/rgr").refill("yoy");
    show();
    // Weak, because the burst destroys the sprite and the case checks that it is gone.
    const rt::Weak<GameSprite> swiped = spriteAt(1, 1);
    swipe(1, 1, Down);
    ground.runtime().step();
    // Screen y grows downwards and cell y grows upwards, so a swipe Down must make y larger.
    EXPECT_GT(swiped.get()->y(), view().centreOf({1, 1}).y);

    ground.wait(0.5);
    EXPECT_FALSE(swiped);
    EXPECT_FALSE(ground.showsText(std::to_string(game().board().score())));
    EXPECT_FALSE(GameView::particleField().particles().empty());
    settle();
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, a_refused_swap_nudges_both_pieces_and_they_come_back) {
    withRow("brrprygoy");
    show();
    swipe(0, 0, Right);
    ground.wait(0.3);
    // A cell is 68 wide, so the centres of the first two columns are at 34 and 102. Each piece
    // goes 0.85 of a cell, 57.8, towards the other: they are near 91.8 and 44.2 after 0.3 s.
    EXPECT_NEAR(shownAt(spriteAt(0, 0)).x, 34 + 0.85 * 68, 2);
    EXPECT_NEAR(shownAt(spriteAt(1, 0)).x, 102 - 0.85 * 68, 2);
    ground.wait(0.4);
    EXPECT_EQ(shownAt(spriteAt(0, 0)), view().centreOf({0, 0}));
}

TEST_F(BoardOnScreen, a_tap_marks_a_piece_and_a_tap_on_its_neighbour_swaps) {
    withRow("brrprygoy");
    show();
    // The container stays when the marking ends and merely loses its children, so one reference
    // serves for the whole case.
    const rt::Container& selector = *view().find<rt::Container>("selector");
    ground.tap(onStage({4, 4}));
    EXPECT_EQ(selector.bounds().center(), view().centreOf({4, 4}));
    // The samples are half a second apart: the mark is lit at 0.5 s, dark at 1, 1.5 and 2 s, and
    // lit again at 2.5 s.
    for (const float alpha : {1, 0, 0, 0, 1}) {
        ground.wait(0.5);
        EXPECT_NEAR(selector.childAt(0).alpha(), alpha, 0.1);
    }
    // The second tap moves the r of column 4 into column 3, next to those in columns 1 and 2. That
    // makes a match, so the move is counted.
    ground.tap(onStage({3, 4}));
    EXPECT_EQ(selector.numChildren(), 0);
    settle();
    EXPECT_EQ(game().matchManager().move(), 1);
}

TEST_F(BoardOnScreen, a_piece_in_the_wrong_place_is_put_right_by_the_next_move) {
    withRow("brrprygoy");
    show();
    // Moves the sprite behind the model's back. The swipe matches columns 1 to 3 of row 4, so
    // column 0 has no fall that could bring the sprite home by itself.
    spriteAt(0, 0).setPosition(view().centreOf({1, 0}));
    swipe(3, 4, Right);
    settle();
    EXPECT_EQ(spriteAt(0, 0).position(), view().centreOf({0, 0}));
}

TEST_F(BoardOnScreen, a_player_who_waits_is_shown_the_move) {
    board("gbyo/rrpr");
    show();
    ground.wait(4.21);
    // The last two pieces of the bottom row rrpr lean towards each other by an eighth of a cell,
    // 68 / 8 = 8.5, because swapping them gives rrr. The sprite's own x is subtracted, which
    // leaves the lean alone.
    EXPECT_NEAR(shownAt(spriteAt(2, 0)).x - spriteAt(2, 0).x(), 8.5, 1);
    EXPECT_NEAR(shownAt(spriteAt(3, 0)).x - spriteAt(3, 0).x(), -8.5, 1);
    const rt::Container& frame = *view().find<rt::Container>("hint");
    // The frame goes round both cells, so its middle is the border between columns 2 and 3, at 3 *
    // 68 = 204.
    EXPECT_NEAR(frame.bounds().center().x, 3 * CELL, 0.1);
    swipe(3, 0, Left);
    ground.runtime().step();
    EXPECT_EQ(frame.numChildren(), 0);
}

TEST_F(BoardOnScreen, falling_pieces_keep_their_distance_and_are_never_seen_outside_the_cells) {
    // The second row from the top is a gap at y = 4, through which the pieces of the top row must
    // fall. The swipe brings an r under two others in column 0, so that column drops by three.
    board("gby/___/ypo/rgb/rop/brg").refill("oyp");
    show();
    const auto outsideOf = [this](const rt::Bitmap& picture) {
        std::vector<rt::Pixel> pixels;
        // Takes a strip of 60 pixels in the cell above the board and another in the gap. A piece
        // that is drawn there while it falls changes them.
        for (const Cell cell : {Cell{0, 6}, Cell{0, 4}})
            for (int y = -30; y < 30; ++y)
                pixels.push_back(picture.at(int(onStage(cell).x), int(onStage(cell).y) + y));
        return pixels;
    };
    // Sparks and flying pictures may cross these cells, so they are moved to a container of their
    // own and hidden. This has to happen before the first picture is taken, or the comparison
    // would start from a different scene.
    view().liftEffectsTo(ground.stage().add<rt::Container>());
    view().effectsContainer().parent()->setVisible(false);
    const auto before = outsideOf(ground.picture());

    swipe(1, 0, Left);
    // A negative y shows that the new piece for the top cell exists and has yet to enter the
    // board.
    ASSERT_TRUE(ground.waitUntil([this] { return view().spriteAt({0, 5}) && spriteAt(0, 5).y() < 0; }));
    while (game().board().isShowingPass()) {
        ground.wait(0.05);
        // The vectors are compared inside EXPECT_TRUE, so a failure does not print 120 pixels.
        EXPECT_TRUE(outsideOf(ground.picture()) == before);
        // Goes up the column from the bottom and stops at the first piece that is still wholly
        // above the board. Neighbours must be a full cell apart, with 0.01 allowed for rounding.
        for (int y = 1; y < 4 && spriteAt(0, y).y() > -HALF_CELL; ++y)
            EXPECT_GE(spriteAt(0, y - 1).y() - spriteAt(0, y).y(), CELL - 0.01f);
    }
}

TEST_F(BoardOnScreen, the_frame_closes_round_any_shape) {
    board("g_yp_/_p_gb/ogb_p/b_r_g");
    show();
    const rt::Bitmap picture = ground.picture();
    for (const GameObject* piece : game().board().objects()) {
        for (const Direction side : SIDES) {
            const Cell beyond = piece->cell().towards(side);
            // A side needs a frame where a piece borders on something that is not playable. Holes
            // and the borders between two playable cells are passed over.
            if (piece->isHole() || isPlayable(beyond, game().board())) continue;
            // The border of a cell is 34 from its centre, so a point at 42.5 lies 8.5 outside it,
            // on the frame.
            const rt::Point lacquer = rt::lerp(onStage(piece->cell()), onStage(beyond), 42.5f / CELL);
            EXPECT_EQ(picture.at(int(lacquer.x), int(lacquer.y)), (rt::Pixel{0x6a, 0x50, 0xe0, 0xff}))
                << piece->cell().position() << nameOf(side);
        }
    }
}

TEST_F(BoardOnScreen, every_piece_has_its_drawings_and_its_presets) {
    // The config is named in the loop's init statement so that it stays in scope as long as its
    // definitions are read.
    for (const auto config = boardConfig(); const GameObjectDef& definition : config->definitions()) {
        // A texture's name can depend on the customer who asks for the piece: then a record lists all names.
        for (const PieceData& texture : definition.textures.items())
            for (const PieceData& name : texture.isRecord() ? texture.items() : std::span(&texture, 1))
                EXPECT_TRUE(Singleton::assetManager().hasTexture(name.asName())) << definition.id.text();
        for (const rt::Name preset : definition.components["particle"]["on_explode"].asNames())
            EXPECT_TRUE(Singleton::particleEffects().getPresetEmitter(preset)) << preset.text();
    }
}

// A row for y = 4 and the sound that must be heard when columns 3 and 4 of it are swapped.
struct Special {
    const char *row, *sound;
};
struct SpecialsOnScreen : BoardOnScreen, testing::WithParamInterface<Special> {};

TEST_P(SpecialsOnScreen, sound_and_leave_a_tidy_board) {
    // The letter D is given its meaning for all rows, though just one of them uses it.
    withRow(GetParam().row).where('D', "rainbow_double");
    show();
    swipe(4, 4, Left);
    settle();
    EXPECT_THAT(sounds, Contains(GetParam().sound));
    expectSpritesToAgreeWithTheModel();
}

// In the first four rows the swap brings an r into column 3, so that columns 1 to 3 match with the
// special piece among them: br@pr becomes br@rp. In the others the special pieces stand in columns
// 3 and 4 and are swapped with each other or with a fruit.
INSTANTIATE_TEST_SUITE_P(All, SpecialsOnScreen,
                         testing::Values(Special{"b-rprygoy", "hm_sfx_explode_row_column"},
                                         Special{"br@prygoy", "hm_sfx_explode_bomb"},
                                         Special{"brxprygoy", "hm_sfx_explode_x"},
                                         Special{"br^prygoy", "hm_sfx_explode_rocket"},
                                         Special{"bry-|ygoy", "hm_sfx_explode_cross"},
                                         Special{"bry-@ygoy", "hm_sfx_explode_big_cross"},
                                         Special{"bry@@ygoy", "hm_sfx_explode_double_bomb"},
                                         Special{"bry-xygoy", "hm_sfx_explode_eight_direction"},
                                         Special{"bry^@ygoy", "hm_sfx_explode_bomb"},
                                         Special{"bry*@ygoy", "hm_sfx_explode_rainbow"},
                                         Special{"brygmygoy", "hm_sfx_explode_magnet"},
                                         Special{"bry**ygoy", "hm_sfx_explode_double_rainbow"},
                                         Special{"brygDygoy", "sfx_double_rainbow_piece_explode"}));

TEST_F(BoardOnScreen, a_long_chain_of_rockets_gathers_pace_and_then_the_clock_runs_as_before) {
    withRow("bry*Rygoy").where('R', "butterfly", "green");
    show();
    // Gives the ratio of the time the clock counted to the time the frames should take, so 1.2
    // means that the clock runs a fifth faster. The loop steps before it asks, so the divisor is
    // never zero, and it gives up after 3600 frames.
    const auto pace = [this](const std::function<bool()>& isOver) {
        const double start = ground.runtime().clock().elapsed();
        int frames = 0;
        do ground.runtime().step();
        while (++frames < 3600 && !isOver());
        return (ground.runtime().clock().elapsed() - start) / (frames * rt::Runtime::FRAME_SECONDS);
    };
    swipe(4, 4, Left);
    // Lets the move begin. A board that is still interactable would end the first measurement
    // after one frame.
    ground.wait(0.1);
    EXPECT_GT(pace([this] { return game().board().interactable(); }), 1.2);
    // The predicate is asked once a frame and holds at the 60th call, so this measures 60 frames
    // after the chain is over.
    EXPECT_NEAR(pace([frames = 0]() mutable { return ++frames == 60; }), 1, 0.01);
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, the_rays_of_a_cross_keep_pace_with_its_two_waves) {
    withRow("bry-|ygoy");
    show();
    // Two cells above the place where the swiped piece lands, so a wave needs some time to reach
    // it.
    const rt::Weak<GameSprite> above = spriteAt(3, 6);
    swipe(4, 4, Left);
    // The piece starts to swell when the wave arrives, and at that moment the bolt must be within
    // half a cell of it.
    ASSERT_TRUE(ground.waitUntil([&] { return above.get()->scale() > 1; }, 2));
    const auto& upwards = dynamic_cast<rt::Container&>(*view().underglow().children().back());
    const rt::DisplayObject& bolt = upwards.childAt(1);
    EXPECT_NEAR(bolt.localTo(view(), bolt.pivot()).y, above.get()->y(), HALF_CELL);
}

TEST_F(BoardOnScreen, the_shaker_takes_the_pieces_and_the_board_waits_until_they_are_back) {
    withRow("brygrygoy");
    show();
    game().board().noMoves();
    // The show lasts 3.49 s and 0.007 s more for each of the 72 pieces, 3.994 s in all. The board
    // is looked at 0.1 s before that and 0.1 s after.
    ground.wait(3.49 + 72 * 0.007 - 0.1);
    EXPECT_THAT(sounds, Contains("hm_sfx_popup_no_moves_shaker"));
    EXPECT_FALSE(game().board().interactable());
    ground.wait(0.2);
    EXPECT_TRUE(game().board().interactable());
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, no_piece_jumps_when_a_fall_is_followed_by_a_match_or_a_shuffle) {
    board("gby/ypo/rgb/rop/brg").refill("opy").options({.shuffles = true});
    show();
    swipe(1, 0, Left);
    std::unordered_map<ObjectId, rt::Point> last;
    for (int frame = 0; frame < 90; ++frame) {
        ground.runtime().step();
        for (const auto& [id, sprite] : view().sprites()) {
            // The first time an id is seen its present position is stored, so a new piece counts
            // as having moved by 0. Later frames get the stored position back.
            rt::Point& before = last.try_emplace(id, sprite->position()).first->second;
            const float step = (sprite->position() - before).length();
            // A piece may move less than 17, a quarter of a cell, in one frame. Those that were
            // above the board are exempt, since nobody sees them there.
            EXPECT_TRUE(step < 17 || before.y < 0) << "by " << step << " in frame " << frame;
            before = sprite->position();
        }
    }
    // Proves that a shuffle took place, without which the loop would have watched a plain fall.
    EXPECT_THAT(sounds, Contains("hm_sfx_popup_no_moves_shaker"));
}

TEST_F(BoardOnScreen, a_thrown_piece_leaves_when_its_source_bursts_and_brings_its_own_show) {
    // The swipe makes rrr in the bottom row, and the burst at (0, 0) sets off the thrower just
    // above it through proximity_explode.
    board("gbyp/Hyog/rrpr").randomRefill().where('H', "thrower").define("thrower", R"({
        "type": "thrower", "color": "any", "flags": 24, "textures": {"layer_0": "honeycomb"},
        "components": {"proximity_explode": {}, "spawn_on_explode": {
            "strategy": "random", "types": ["honey"], "filter_types": ["match_object"], "tween": "launch",
            "tweenInfo": {"core": "pearl", "coreScale": 2, "trail": ["launch_trail"], "placeholder": "trail_red"}}}})");
    show();
    const rt::Weak<GameSprite> source = spriteAt(0, 1);
    const auto flying = [this] { return picturesOf(view().effectsContainer()); };
    swipe(3, 0, Left);
    ASSERT_TRUE(ground.waitUntil([&] { return !flying().empty(); }, 2));
    // When the thrown piece appears its source must already be bursting: gone, swollen or fading.
    EXPECT_TRUE(!source || source.get()->scale() > 1.12f || source.get()->alpha() < 1);
    EXPECT_EQ(flying(), "pearl ");
    // The width follows from coreScale 2 in the definition, which makes 136.
    EXPECT_NEAR(view().effectsContainer().width(), 2 * CELL, 0.1);
    EXPECT_EQ(GameView::particleField().emitters().size(), 2u);
    ground.wait(0.45);
    EXPECT_EQ(GameView::particleField().emitters().size(), 1u);
    settle();
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, a_bonus_star_reports_just_after_it_has_landed) {
    withRow("brygrygoy");
    show();
    const auto ear = rt::make<Probe>();
    auto& star = view().addEffect(rt::make<EndGameBonusEffect>());
    bool landed = false;
    ear->on(star, rt::COMPLETE, [&landed] { landed = true; });
    // The start gives the duration, 0.65 s. The star is in place at 0.62 s but has not reported,
    // and by 0.68 s it has.
    EXPECT_DOUBLE_EQ(star.start({50, -300}, view().centreOf({2, 2}), nullptr), 0.65);
    ground.wait(0.62);
    EXPECT_FALSE(landed);
    EXPECT_EQ(star.childAt(0).position(), view().centreOf({2, 2}));
    ground.wait(0.06);
    EXPECT_TRUE(landed);
}

TEST_F(BoardOnScreen, a_launched_piece_is_met_where_it_is_by_then) {
    withRow("brygrygoy");
    show();
    GameSprite& piece = spriteAt(8, 7);
    auto& launch = view().addEffect(rt::make<LaunchTween>(piece, view().centreOf({0, 0})));
    launch.play();
    ground.wait(0.5);
    // The real piece is hidden while a picture of it flies, and it appears again when the flight
    // of about one second ends.
    EXPECT_EQ(piece.alpha(), 0);
    EXPECT_NEAR(launch.childAt(0).scale(), 1.75, 0.01);
    // Moves the target in mid-flight. The picture must end near the new place, so the flight has
    // to follow the piece and not a position noted at the start.
    piece.setY(400);
    ground.wait(0.48);
    EXPECT_LT((launch.childAt(0).position() - piece.position()).length(), 5);
    ground.wait(0.04);
    EXPECT_EQ(piece.alpha(), 1);
}

TEST_F(BoardOnScreen, clips_texts_and_bursts_clear_themselves_away) {
    withRow("brygrygoy");
    show();
    GameEffectManager& effects = Singleton::gameEffectManager();
    effects.explodeEffect(spriteAt(1, 1), 2);
    effects.colorPieEffect(spriteAt(3, 3));
    effects.addSplasherColumn(spriteAt(5, 5), 0.78f, 0.2);
    effects.bulgeEffect(spriteAt(6, 6));
    EXPECT_TRUE(ground.showsText("x2"));
    // Waits two seconds and then wants an empty effects container and sprites at their normal
    // scale, which is how the four effects are seen to end.
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, a_doubled_match_says_so_also_when_it_earns_a_special_piece) {
    // The swipe brings an r down into the bottom row. The first picture then has Hrrr, a match of
    // four, and the second Hrrb, a match of three.
    for (const char* picture : {"ybro/Hrgr", "ybro/Hrgb"}) {
        board(picture).whereRecord(
            'H', R"({"type": "match_object", "color": "red", "modifierType": "chocolate_modifier"})");
        show();
        swipe(2, 1, test::Down);
        EXPECT_TRUE(ground.waitUntil([this] { return ground.showsText("x2"); }, 1)) << picture;
        settle();
        // A text left from the first picture would be taken for that of the second.
        ground.wait(2);
    }
}

TEST_F(BoardOnScreen, a_magnet_stays_until_its_fruit_has_arrived) {
    board("rbyr/ygbo/mrgy");
    show();
    const rt::Weak<GameSprite> magnet(spriteAt(0, 0));
    swipe(0, 0, test::Right);
    ground.wait(0.9);
    EXPECT_TRUE(magnet && magnet.get()->stage());
    ground.wait(0.7);
    // Holds whether the sprite has been destroyed or was just taken off the stage.
    EXPECT_FALSE(magnet && magnet.get()->stage());
}

TEST_F(BoardOnScreen, what_a_magnet_pulls_at_but_cannot_break_is_back_in_its_cell) {
    // The tiles lie on the two r in the corners of the top row, the colour that the magnet is
    // swapped with.
    board("rbyr/ygbo/mrgy").tiles("3..3/..../....").where('3', "trans_machine_molecule", {}, 3);
    show();
    swipe(0, 0, test::Right);
    settle();
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, a_floating_text_whose_screen_goes_away_can_be_used_again) {
    const auto pool = rt::make<FloatUpTextPool>();
    for (int screen = 0; screen < 3; ++screen) {
        const auto container = rt::make<rt::Container>();
        // The container goes at the end of each round while its texts are still floating. If they
        // did not return to the pool, it would hold 164 texts after two rounds and 246 after
        // three.
        for (int i = 0; i < 82; ++i) pool->getFloatUpText()->start(*container, {.text = "300"});
        ground.wait(0.5);
    }
    EXPECT_EQ(pool->size(), 82);
}

TEST_F(BoardOnScreen, a_piece_that_is_matched_while_it_bulges_still_leaves) {
    board("grb/rgr").refill("yoy");
    show();
    // The bulge is still running when the swipe matches the same piece, so two animations meet on
    // one sprite.
    view().highlight(game().board().getObject({1, 1})->id(), Highlight::CustomerOrder);
    ground.wait(0.05);
    swipe(1, 1, Down);
    settle();
    expectSpritesToAgreeWithTheModel();
}

TEST_F(BoardOnScreen, a_move_that_is_taken_back_tips_the_pieces_off_the_board) {
    withRow("brrprygoy").options({.undo = true});
    show();
    swipe(4, 4, Left);
    settle();
    ASSERT_TRUE(game().board().undoMove());
    ground.wait(0.5);
    // All 72 pieces of the old board are in the effects container at once, while the restored ones
    // stand in the cells.
    EXPECT_GE(view().effectsContainer().numChildren(), 72);
    settle();
    expectSpritesToAgreeWithTheModel();
    // The move had burst the r at (1, 4), so red there shows that the board from before the move
    // is back.
    EXPECT_EQ(spriteAt(1, 4).model().color, Color::RED);
}

TEST_F(BoardOnScreen, the_rules_go_on_when_the_view_is_taken_away_in_mid_move) {
    withRow("bry@@ygoy");
    show();
    swipe(4, 4, Left);
    ground.wait(0.3);
    // From here on the case asks the game alone, since the view has left the stage.
    view().removeFromParent();
    ground.wait(1);
    game().advanceTime();
    EXPECT_TRUE(game().board().interactable());
}

TEST_F(BoardOnScreen, a_replay_in_mid_move_leaves_nothing_of_the_old_round) {
    withRow("bry**ygoy");
    show();
    swipe(4, 4, Left);
    ground.wait(0.4);
    // The view is kept and the move is still being shown, so sprites and effects of the old round
    // must be cleared by the reset itself.
    game().resetForReplay(2);
    game().board().start();
    settle();
    expectSpritesToAgreeWithTheModel();
}

}  // namespace
