// How a piece looks and sounds according to its definition, and the sprites that show a count.
#include "board/pieces/classes/ColorPieObject.h"
#include "data/formats/Json.h"
#include "runtime/display/FrameClip.h"
#include "services/Singleton.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "ui/boardview/OnScreen.h"
#include "ui/boardview/sprites/components/FrameReelComponent.h"
#include "ui/boardview/sprites/components/ParticleComponent.h"
#include "ui/effects/particles/ParticleField.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::UnorderedElementsAre;

namespace {

// Pieces are defined here by JSON within a case, then hit or passed over by a move through the
// model, without any touch.
struct PieceComponents : OnScreen {
    // Shows a blocker that breaks at the third hit, with a fruit to its right.
    GameSprite& showBlockerWith(std::string components) {
        // The components are put inside an object that is already open, so they must be written as
        // members without outer braces.
        board("Xg")
            .where('X', "toy")
            .define("toy", R"({"type": "toy", "flags": 24, "textures": {"layer_0": "crate_1"},
            "components": {"layered": {"explodeNum": 2}, )" +
                               components + "}}");
        show();
        return spriteAt(0, 0);
    }
    // Explodes the piece in the model directly, so no match is needed. It settles first, so that
    // the hit does not fall into a pass that is still being shown, and then runs the clock just
    // long enough for the effect in question.
    void hit(int x = 0, int y = 0, double thenWait = 0.05) {
        settle();
        game().board().getObject({x, y})->explode();
        ground.wait(thenWait);
    }
    // Plays the end of a move without a swap: the pieces are told of it, the effects that follow a
    // move run, and the board comes to rest.
    void passMove() {
        game().board().tellPieces(Moment::Swap);
        game().runPostMoveFX();
        game().board().resettle();
        settle();
    }
    // Keeps the order in which the sounds were heard and leaves out those of other pieces.
    std::vector<std::string> soundsFrom(std::string_view prefix) const {
        std::vector<std::string> found;
        std::ranges::copy_if(sounds, std::back_inserter(found),
                             [&](auto& name) { return name.starts_with(prefix); });
        return found;
    }
    static std::vector<std::string> emitters() {
        std::vector<std::string> presets;
        for (const auto& emitter : GameView::particleField().emitters())
            presets.emplace_back(emitter->preset());
        return presets;
    }
    // Asks the children one by one, because picturesOf leaves out objects that bear the ornament
    // name.
    static std::string ornamentsOf(GameSprite& sprite) {
        std::string names;
        for (const auto& child : sprite.ornaments().children()) names += picturesOf(*child);
        return names;
    }
};

TEST_F(PieceComponents, sounds_go_by_the_hits_taken) {
    // The piece sounds when it appears. The first hit has an entry in explodeList, but one hit has
    // none in postMove, so the move after it is silent. The second hit is silent and the move
    // after it sounds, and the third hit plays the last sound.
    showBlockerWith(
        R"("sfx": {"spawn": "hm_snail_spawn", "explodeList": {"1": "hm_snail_grow", "3": "hm_snail_death"},
                               "postMove": {"2": "hm_snail_spawn"}})");
    hit();
    passMove();
    hit();
    passMove();
    hit();
    EXPECT_THAT(soundsFrom("hm_snail"),
                ElementsAre("hm_snail_spawn", "hm_snail_grow", "hm_snail_spawn", "hm_snail_death"));
}

TEST_F(PieceComponents, a_line_breaker_sounds_once) {
    board("-g");
    show();
    // Waits a whole second, so that a second sound that came late would be in the list too.
    hit(0, 0, 1);
    EXPECT_THAT(soundsFrom("hm_sfx_explode"), ElementsAre("hm_sfx_explode_row_column"));
}

TEST_F(PieceComponents, emitters_follow_the_hits_and_end_with_the_piece) {
    showBlockerWith(
        R"("particle": {"a": ["fog"], "layerEffects": {"0": {"emitterKey": "snow_puffing"}, "1": {"emitterKey": "Bubble"}}})");
    // The emitter under "a" stays through the hits, while the one from layerEffects is replaced
    // according to the number of hits.
    EXPECT_THAT(emitters(), UnorderedElementsAre("fog", "snow_puffing"));
    hit();
    EXPECT_THAT(emitters(), UnorderedElementsAre("fog", "Bubble"));
    hit();
    // The third hit breaks the piece, and the longer wait gives its emitters time to go.
    hit(0, 0, 1);
    EXPECT_THAT(emitters(), ElementsAre());
}

TEST_F(PieceComponents, final_explode_only_saves_its_burst_for_the_last_hit) {
    showBlockerWith(R"("particle": {"on_explode": ["crumbs", "leaves"], "finalExplodeOnly": true})");
    // The piece takes three hits, and particles may be in the field after the last one alone.
    for (const bool bursts : {false, false, true}) {
        hit(0, 0, 0.25);
        EXPECT_EQ(GameView::particleField().particles().empty(), !bursts);
    }
}

TEST_F(PieceComponents, a_weak_device_gets_no_particles_on_its_board) {
    // Must be set before the board is shown, since the emitters under "a" and "b" start with the
    // sprite.
    Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED = false;
    showBlockerWith(R"("particle": {"a": "portalInlet", "b": "fuse", "on_explode": ["crumbs", "leaves"]})");
    // Hits the blocker and then the fruit beside it, so a burst from an ordinary piece is covered
    // as well.
    for (const int x : {0, 1}) {
        hit(x, 0, 0.25);
        EXPECT_TRUE(GameView::particleField().particles().empty());
    }
}

TEST_F(PieceComponents, particles_run_along_a_path_and_burst_at_the_piece_that_a_new_one_came_from) {
    // The radius of 30 is less than half a cell, so a particle near one centre is not counted for
    // the next cell.
    const auto burstsAt = [this](Cell cell) {
        return std::ranges::any_of(GameView::particleField().particles(), [&](const Particle& particle) {
            return (particle.position - view().centreOf(cell)).length() < 30;
        });
    };
    // The path lies at column 3 and the blocker at column 0, so particles found there came by the
    // path and not from a burst at the piece.
    showBlockerWith(R"("particle": {"on_explode_bezier": [{"key": "breakerLine_ringBeam_01",
                                                           "coords": [{"x": 3, "y": 0}, {"x": 3.1, "y": 0}]}]})");
    hit();
    EXPECT_TRUE(burstsAt({3, 0}));

    board("g###r").define("chick", R"({"type": "chick", "flags": 24, "components":
        {"particle": {"on_spawn_from": {"source": "match_object", "effect": ["leaves"]}}}})");
    show();
    // The field is shared, so the particles of the first half are given time to fade.
    ground.wait(3);
    Board& board = game().board();
    // Puts the new piece into the model by hand in place of the r. The g at (0, 0) is then the one
    // match_object left, and the burst must appear there and not at the new piece.
    board.removeObject(*board.getObject({4, 0}));
    board.addObject(board.factory().createModel({.type = "chick", .cell = {4, 0}}));
    board.resettle();
    ground.wait(0.05);
    EXPECT_TRUE(burstsAt({0, 0}));
}

TEST_F(PieceComponents, a_breaker_may_be_given_a_reel_and_particles_for_its_hit) {
    GameSprite& sprite = showBlockerWith(R"("frame_reel": {}, "particle": {})");
    PieceDataStore records;
    sprite.component<FrameReelComponent>(ComponentType::FRAME_REEL)
        ->initForBreaker(records.keep(rt::parseJson(R"({"prefix": "spinachBurst", "fps": 10})")), "explode");
    sprite.component<ParticleComponent>(ComponentType::PARTICLE)
        ->initForBreaker(records.keep(rt::parseJson(R"({"particle": {"on_explode": ["leaves"]}})")));
    // Nothing may show before the hit, although the reel has its settings by now.
    EXPECT_EQ(ornamentsOf(sprite), "");
    hit(0, 0, 0.26);
    // At 10 frames a second the reel is on frame 2 after 0.26 s.
    EXPECT_EQ(ornamentsOf(sprite), "spinachBurst_2 ");
    EXPECT_FALSE(GameView::particleField().particles().empty());
}

TEST_F(PieceComponents, a_fuse_burns_down_with_the_hits) {
    board("Bg").where('B', "cherry_bomb", {}, 0);
    show();
    // The spark starts at the right and moves left and up as the hits are taken; a negative y is
    // above the centre of the cell.
    for (const rt::Point spark : {rt::Point{32, 0}, {18, -8}, {7, -30}}) {
        ground.wait(1);
        // An ASSERT, because the next line reads the first emitter and would go past the end of an
        // empty list.
        ASSERT_EQ(emitters().size(), 6u);
        EXPECT_EQ(GameView::particleField().emitters()[0]->position(), view().centreOf({0, 0}) + spark);
        hit();
    }
}

TEST_F(PieceComponents, a_closed_chamber_holds_particles_in_and_its_door_slides) {
    board("Cg").whereRecord(
        'C', R"({"type": "rainbow", "modifierType": "cryo_chamber", "modifierData": "closed"})");
    show();
    // The rainbow inside would have an emitter of its own, but there is none as long as the door
    // is closed.
    EXPECT_EQ(std::pair(emitters().size(), picturesOf(spriteAt(0, 0))),
              std::pair(std::size_t(0), std::string("cryoCham_bg special_aura rainbow cryoDoor_0 ")));
    passMove();
    // The move opens the door, which slides through its frames and does not jump to the last. The
    // emitter is looked for once frame 4 is reached.
    EXPECT_THAT(picturesOf(spriteAt(0, 0)), Not(HasSubstr("cryoDoor_4")));
    ground.wait(0.5);
    EXPECT_THAT(picturesOf(spriteAt(0, 0)), HasSubstr("cryoDoor_4"));
    EXPECT_THAT(emitters(), ElementsAre("magicalAmbientParticle"));
}

TEST_F(PieceComponents, a_reel_plays_by_its_style) {
    // The reel runs at 10 frames a second. After one second "stay" has stopped on frame 5, "spawn"
    // has played and gone, and "explode" still rests on frame 0. At 0.26 s after the hit "explode"
    // has reached frame 2, while the reel with a delay of 5 s has not started.
    const struct {
        const char* settings;
        const char* atRest;
        const char* justAfterAHit;
    } REELS[]{
        {R"("style": "stay")", "spinachBurst_5 ", "spinachBurst_5 "},
        {R"("style": "spawn")", "", ""},
        {R"("style": "explode")", "spinachBurst_0 ", "spinachBurst_2 "},
        {R"("delay": 5)", "spinachBurst_0 ", "spinachBurst_0 "},
    };
    for (const auto& [settings, atRest, justAfterAHit] : REELS) {
        SCOPED_TRACE(settings);
        GameSprite& sprite = showBlockerWith(R"("frame_reel": {"prefix": "spinachBurst", "fps": 10, )" +
                                             std::string(settings) + "}");
        ground.wait(1);
        EXPECT_EQ(ornamentsOf(sprite), atRest);
        hit(0, 0, 0.26);
        EXPECT_EQ(ornamentsOf(sprite), justAfterAHit);
    }
}

TEST_F(PieceComponents, layer_reels_pile_up_and_a_stage_plays_once) {
    GameSprite& sprite = showBlockerWith(R"("frame_reel": {"style": "stay", "ignoreFirstAnimation": true,
        "layered": [{"prefix": "seed_1"}, {"prefix": "seed_2"}],
        "stages": {"0": {"prefix": "sugar_0", "duration": 1}, "1": {"prefix": "sugar_1", "duration": 0.5}}})");
    // Without ignoreFirstAnimation the stage for no hits would be playing here.
    EXPECT_EQ(ornamentsOf(sprite), "");
    hit();
    // Drawing the piece again must neither double the pictures nor cut the stage short.
    sprite.refreshSprite();
    EXPECT_EQ(ornamentsOf(sprite), "seed_1 sugar_1 ");
    // The stage lasts 0.5 s, so it has gone before the second hit. There is no stage for two hits,
    // and the two layers are left.
    ground.wait(0.6);
    hit();
    EXPECT_EQ(ornamentsOf(sprite), "seed_1 seed_2 ");
}

TEST_F(PieceComponents, a_flicker_comes_after_its_delay_however_often_the_piece_is_drawn) {
    GameSprite& sprite = showBlockerWith(
        R"("animated_effect": {"asset": "glow", "type": "flicker", "delay": 3, "delayVar": 0})");
    const rt::DisplayObject& image = sprite.ornaments().childAt(0);
    ground.wait(1.5);
    // A redraw halfway through the delay must not start the delay again.
    sprite.refreshSprite();
    std::string flickers;
    // The samples are at 2.2, 2.9, 3.6 s and so on to 7.1 s, counted from the first wait. With a
    // delay of 3 s the image is lit at 3.6 and again at 6.4, the third and the seventh. If the
    // redraw had begun the delay anew, the third would be dark.
    for (int step = 0; step < 8; ++step) {
        ground.wait(0.7);
        flickers += image.alpha() > 0 ? 'x' : '.';
    }
    EXPECT_EQ(flickers, "..x...x.");
}

TEST_F(PieceComponents, a_bulge_swells_at_a_blast_beside_it_and_once_a_goal_is_near) {
    GameSprite& jumpy = showBlockerWith(
        R"("bulge_effect": {"on_explode": true, "x_scale": 2, "tween_time": 0.2, "repeat": 0})");
    ground.wait(0.5);
    EXPECT_EQ(jumpy.pictures().scaleX(), 1);
    // The blast is at the fruit, so the blocker swells without being hit. With no repeat it stays
    // at the full x_scale.
    hit(1, 0, 0.5);
    EXPECT_EQ(jumpy.pictures().scaleX(), 2);

    // The goal is three and one is hit, which leaves two to collect. The piece looked at is in
    // column 3, away from the blast at column 0, so the nearness of the goal makes it swell.
    board("VV#V").where('V', "collectable_vessa").goal("collectable_vessa", 3);
    show();
    ground.wait(0.3);
    EXPECT_EQ(spriteAt(3, 0).pictures().scale(), 1);
    hit();
    passMove();
    ground.wait(0.3);
    EXPECT_GT(spriteAt(3, 0).pictures().scale(), 1);
}

TEST_F(PieceComponents, a_label_shows_in_play_only_when_its_definition_asks) {
    board("PQ")
        .where('P', "shy", {}, "A")
        .where('Q', "bold", {}, "B")
        .define("shy", R"({"type": "shy", "flags": 8, "components": {"view_text": {"text": "P"}}})")
        .define(
            "bold",
            R"({"type": "bold", "flags": 8, "components": {"view_text": {"text": "Q", "editor_only": false}}})");
    show();
    // The shown text is the one from the definition followed by the data of the piece, Q and B.
    // The piece that does not mention editor_only shows nothing.
    EXPECT_THAT(ground.texts(), ElementsAre("QB"));
}

// ---- sprites that show a count ----

TEST_F(PieceComponents, a_piece_shows_how_far_it_has_come) {
    // Each record is built, hit the given number of times and compared picture by picture. The
    // plate starts with five chips and shows three after two hits, and the clock set to 3 shows
    // the picture for 2 after one.
    const struct {
        const char* record;
        int hits;
        const char* pictures;
    } PIECES[]{
        {R"({"type": "donut", "data": 4})", 1, "bundtCake bundtCakeStar bundtCakeStar "},
        {R"({"type": "brownie_plate", "data": 5})", 2,
         "nacho_plate nacho_chip_1 nacho_chip_2 nacho_chip_1 nacho_cheese_center "},
        {R"({"type": "cherry_bomb", "data": 0})", 1, "M80_2 M80_icon_powerup "},
        {R"({"type": "fountain_path_gems", "color": "red"})", 1, "battery_pack bf_red bf_red "},
        {R"({"type": "chocolate_fountain"})", 2, "cloning_machine_3 charge_glow_2 "},
        {R"({"type": "crate", "modifierType": "timelock", "modifierData": 3})", 1,
         "crate_3 cageClock cageClock2 "},
    };
    for (const auto& [record, hits, pictures] : PIECES) {
        board("P").whereRecord('P', record);
        show();
        for (int i = 0; i < hits; ++i) hit(0, 0, 0.6);
        EXPECT_EQ(picturesOf(spriteAt(0, 0)), pictures);
    }
}

TEST_F(PieceComponents, a_pie_stacks_its_slices_and_whirls_when_it_bursts) {
    board("P").where('P', "color_pie_5");
    show();
    const auto fill = [this](std::initializer_list<Color> colors) {
        for (const Color color : colors)
            ColorPieObject::explodeWithColor(*game().board().getObject({0, 0}), color);
        ground.wait(0.5);
    };
    fill({Color::YELLOW, Color::RED, Color::BLUE});
    // The slices are listed as blue, red, yellow although they were filled as yellow, red, blue.
    EXPECT_EQ(picturesOf(spriteAt(0, 0)),
              "color_pie_5_empty rainbow_maker_blue_5 rainbow_maker_red_5 rainbow_maker_yellow_5 ");
    // These two make five colours, so the pie is full and bursts, and its whirl is found among the
    // effects.
    fill({Color::GREEN, Color::ORANGE});
    EXPECT_THAT(picturesOf(view().effectsContainer()), HasSubstr("rainbowPS"));
}

TEST_F(PieceComponents, a_machine_lights_a_lamp_a_move_and_nobody_moves_while_it_throws) {
    board("Mg").whereRecord('M',
                            R"({"type": "trans_machine", "data": {"fireMolecule": 3, "startTransMachineAt": 1,
        "gameObjectData": [{"gameObject": {"selectedItem": "muffin"}, "muffinLayer": {"selectedIndex": 2}}]}})");
    show();
    // The machine starts at 1 and so has one lamp. A move adds another, and the third count,
    // fireMolecule, makes it throw.
    EXPECT_EQ(picturesOf(spriteAt(0, 0)), "trans_machine_body_3 trans_machine_lamp ");
    passMove();
    EXPECT_EQ(picturesOf(spriteAt(0, 0)), "trans_machine_body_3 trans_machine_lamp trans_machine_lamp ");
    // Takes the steps of a move one by one, because passMove() would wait until the throw is over.
    game().board().tellPieces(Moment::Swap);
    game().board().resettle();
    ground.wait(1);
    EXPECT_FALSE(game().board().interactable());
    // Joins two places into one string: the molecule is still in the air and the fruit it is meant
    // for is still bare. After settling the molecule is on the fruit.
    EXPECT_EQ(picturesOf(view().effectsContainer()) + picturesOf(spriteAt(1, 0)),
              "trans_machine_molecule_1 piece_green ");
    settle();
    EXPECT_EQ(picturesOf(spriteAt(0, 0)) + picturesOf(spriteAt(1, 0)),
              "trans_machine_body_3 muffin_2 piece_green trans_machine_molecule_1 ");
    // The muffin remains from the throw, and drawing the machine again from its model removes it.
    spriteAt(0, 0).refreshSprite();
    EXPECT_EQ(picturesOf(spriteAt(0, 0)), "trans_machine_body_3 ");
}

}  // namespace
