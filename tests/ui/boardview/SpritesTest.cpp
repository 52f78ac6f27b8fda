/*
 * Puts small boards on screen and compares what is drawn with what the pieces should look like.
 * Most tests describe a board in letters, call `show()`, fetch a sprite by its cell or type and
 * then look at its pictures, bounds or matrix. The two tests of the editor's marks add a plain
 * `AbstractGameView` to the stage instead and read pixels from a picture of it. Effects that end
 * by themselves are checked shortly before and shortly after the moment they should end.
 */
#include "runtime/display/FrameClip.h"
#include "services/Singleton.h"
#include "support/Story.h"
#include "ui/boardview/OnScreen.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/sprites/PieceSprites.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

struct Sprites : OnScreen {
    // Returns the first sprite whose model has this type. It throws if there is none, and the cast
    // to a reference throws if the sprite has another class, so a wrong lookup ends the test
    // instead of handing out null.
    template <class Sprite> Sprite& spriteOfType(rt::Name type) {
        for (const auto& [id, sprite] : view().sprites())
            if (sprite->model().type() == type) return dynamic_cast<Sprite&>(*sprite);
        throw std::runtime_error(std::string("there is no ") + type.text());
    }

    // Both strings cover the same five columns: the portal inlet lies under column 0, the outlet
    // under column 1 and the spawner under column 4. The two tests share this layout, so what
    // differs between them comes from `options`.
    void layOutOddPieces(const RoundOptions& options) {
        board("r?RPQ")
            .where('R', "match_object", "random")
            .where('P', "pumpkin", "blue")
            .where('Q', "pumpkin", "red")
            .tiles("IO..S")
            .where('I', "portal_inlet", "any", 7)
            .where('O', "portal_outlet", "any", 7)
            .where('S', "spawner", "any", rt::Value::object({{"name", "muffins"}}))
            .options(options)
            .load();
        _still = &ground.stage().add<AbstractGameView>(game().board());
        _still->init();
        _still->setPosition(320, 500);
    }
    rt::Pixel colourAt(int column) {
        // The view has been moved to (320, 500), but the picture shows the whole stage, so the
        // cell's centre is converted to stage coordinates first.
        const rt::Point at = _still->localToGlobal(_still->centreOf({column, 0}));
        return ground.picture().at(int(at.x) + 3, int(at.y) + 10);
    }

    // Null until `layOutOddPieces` has run, so that call must come before `colourAt`.
    AbstractGameView* _still = nullptr;
};

// Grey means that the strongest and the weakest channel differ by less than 4: (120, 121, 123)
// passes with 3, (120, 121, 124) does not.
bool isGrey(rt::Pixel pixel) {
    return std::max({pixel.r, pixel.g, pixel.b}) - std::min({pixel.r, pixel.g, pixel.b}) < 4;
}

TEST_F(Sprites, the_editor_greys_what_is_left_to_chance_tints_pumpkins_and_labels_links) {
    layOutOddPieces({.editor = true});
    EXPECT_FALSE(isGrey(colourAt(0)));
    EXPECT_TRUE(isGrey(colourAt(1)) && isGrey(colourAt(2)));
    // Both pixels were just found to be grey, so comparing red alone compares their brightness:
    // the random match object must be clearly darker than the `?`.
    EXPECT_LT(colourAt(2).r, colourAt(1).r - 20);
    EXPECT_GT(colourAt(3).b, colourAt(3).r + 50);
    EXPECT_GT(colourAt(4).r, colourAt(4).b + 50);
    // The inlet and the outlet each show their link number 7, and the spawner shows the first
    // three letters of "muffins".
    EXPECT_THAT(ground.texts(), UnorderedElementsAre("7", "7", "muf"));
    EXPECT_THAT(picturesOf(*_still), HasSubstr("spawner"));
}

TEST_F(Sprites, a_player_sees_none_of_the_editors_marks) {
    layOutOddPieces({});
    EXPECT_FALSE(isGrey(colourAt(1)) || isGrey(colourAt(2)));
    EXPECT_TRUE(ground.texts().empty());
    EXPECT_THAT(picturesOf(*_still), testing::Not(HasSubstr("spawner")));
}

TEST_F(Sprites, a_board_that_is_put_away_keeps_its_holes) {
    showLevel(planOf(2), 1);
    const rt::Point inAHole = onStage({4, 7});
    // Takes a new picture at each call, so the two colours come from before and after the reset.
    const auto colourThere = [&] { return ground.picture().at(int(inAHole.x), int(inAHole.y)); };
    const rt::Pixel before = colourThere();
    game().board().resetForSkip();
    EXPECT_EQ(colourThere(), before);
}

TEST_F(Sprites, only_special_pieces_move_on_a_resting_board) {
    // Plain fruit stands in the even columns and a special piece in each odd one, which is why the
    // loop below expects movement exactly where `column % 2 == 1`.
    board("g-b@y^p*");
    show();
    const auto outlineOf = [this](int column) { return spriteAt(column, 0).bounds(); };
    std::vector<rt::Rect> before;
    for (int column = 0; column < 8; ++column) before.push_back(outlineOf(column));
    ground.wait(0.3);
    for (int column = 0; column < 8; ++column)
        EXPECT_EQ(outlineOf(column) != before[column], column % 2 == 1) << column;
}

TEST_F(Sprites, a_token_of_the_season_sits_in_the_corner_of_its_piece) {
    struct OnFruit : TokenSource {
        bool carriesTokens(rt::Name type) const override { return type == GameObjectType::MATCH_OBJECT; }
        bool validateIfCanSpawnToken(rt::Name type, double) override { return carriesTokens(type); }
    };
    // The options take the address of this object, and the fixture with its game outlives the body
    // of the test. A plain local would be destroyed too early.
    static OnFruit tokens;
    test::openSeasonalStory();
    board("g*").options({.tokens = &tokens, .shuffles = false});
    show();
    EXPECT_EQ(picturesOf(spriteAt(0, 0)), "piece_green token_lanterns ");
    EXPECT_THAT(picturesOf(spriteAt(1, 0)), testing::Not(HasSubstr("token")));
    const rt::Rect mark = spriteAt(0, 0).children().back()->bounds();
    EXPECT_NEAR(mark.center().x, 55, 2);
    EXPECT_NEAR(mark.width, 32, 4);
}

TEST_F(Sprites, a_belt_bends_from_where_it_is_fed_to_where_it_leads) {
    // In the first row, `>` at (0, 1) feeds `V` at (1, 1). The middle belt is therefore fed from
    // the left, (-1, 0), and leads down, (0, 1), as y grows downwards.
    const struct {
        const char* belts;
        rt::Point fedFrom, leadsTo;  // neighbours of the belt in the middle
    } BENDS[]{{".../>V./...", {-1, 0}, {0, 1}},
              {".../>A./...", {-1, 0}, {0, -1}},
              {".V./.>./...", {0, -1}, {1, 0}},
              {".../.A</...", {1, 0}, {0, -1}}};
    for (const auto& [belts, fedFrom, leadsTo] : BENDS) {
        TestBoard& b = board("###/###/###").tiles(belts);
        for (const auto& [letter, way] : {std::pair('>', "right"), {'<', "left"}, {'A', "up"}, {'V', "down"}})
            b.where(letter, "conveyor_belt", {}, way);
        show();
        const rt::Matrix drawn =
            spriteAt(1, 1, GameObjectType::getLayerIdFromType(GameObjectType::CONVEYOR_BELT))
                .pictures()
                .childAt(0)
                .matrix();
        // Subtracting the image of the origin removes the shift and leaves the turn and the
        // mirroring. Two neighbouring directions lie about 1.4 apart, so a tolerance of 0.5 cannot
        // confuse them.
        const auto pointsTo = [&](rt::Point inDrawing, rt::Point onScreen) {
            return (drawn.apply(inDrawing) - drawn.apply(rt::Point{}) - onScreen).length() < 0.5f;
        };
        // The unturned drawing is fed from the left and leads down, as in the first row. The
        // second row needs it flipped upside down, the last one needs half a turn.
        EXPECT_TRUE(pointsTo({-1, 0}, fedFrom) && pointsTo({0, 1}, leadsTo)) << belts;
    }
}

TEST_F(Sprites, the_arrows_of_a_rocket_pop_turn_with_its_drawing) {
    // The direction in the record stays "row" both times and just the size changes, so the arrows
    // have to follow the size.
    for (const auto& [size, arrows] : {std::pair("1x2", "rectangle_row"), {"2x1", "rectangle_column"}}) {
        board("##/##")
            .where('i', "ice")
            .tiles("ii/ii")
            .tiles("P./..")
            .whereRecord('P', R"({"type": "rocket_pop", "data": {"direction": ["row"], "index": ")" +
                                  std::string(size) + R"("}})");
        show();
        EXPECT_THAT(picturesOf(spriteOfType<GameSprite>("rocket_pop")), HasSubstr(arrows));
    }
}

TEST_F(Sprites, disco_squares_are_chequered_until_they_are_lit) {
    board("gb").tiles("DD").where('D', "disco_square").define("disco_square", R"({
        "type": "disco_square", "color": "any", "flags": 0, "boardLayer": 1})");
    show();
    EXPECT_EQ(picturesOf(spriteAt(0, 0, 1)), "disco_off2 ");
    EXPECT_EQ(picturesOf(spriteAt(1, 0, 1)), "disco_off1 ");
    // The sprite gets a changed copy of its look, which tests its drawing without having to light
    // the square by play.
    PieceLook lit = spriteAt(0, 0, 1).model();
    lit.variant = 1;
    spriteAt(0, 0, 1).update(lit);
    EXPECT_EQ(picturesOf(spriteAt(0, 0, 1)), "disco_on ");
}

TEST_F(Sprites, a_cannon_rocks_until_it_fires) {
    board("gC").where('C', "spinach_cannon").define("spinach_cannon", R"({
        "type": "spinach_cannon", "color": "any", "flags": 8, "textures": {"layer_0": "spinach_cannon"}})");
    show();
    auto& cannon = spriteOfType<SpinachCannonSprite>("spinach_cannon");
    cannon.telegraph();
    ground.wait(1.05);
    EXPECT_NEAR(cannon.rotation(), 0.07, 0.001);
    cannon.stopShake();
    expectSpritesToAgreeWithTheModel();
}

TEST_F(Sprites, a_spring_glows_and_lights_its_target_for_one_second) {
    board("gby").tiles("S.T").where('S', "spring", "any", 1).where('T', "spring_target", "any", 1);
    show();
    ground.wait(2);
    auto& spring = spriteOfType<SpringSprite>("spring");
    auto& target = spriteOfType<SpringTargetSprite>("spring_target");
    spring.springEffect(target);
    ground.wait(0.5);
    // This second call comes in the middle of the glow. The glow is gone 1.05 s after the first
    // call, just 0.55 s after this one, so a repeated call must not prolong it.
    spring.springEffect(target);
    EXPECT_EQ(picturesOf(spring) + picturesOf(target),
              "spring spring_top_glow spring_target spring_target_on ");
    ground.wait(0.55);
    EXPECT_EQ(picturesOf(spring) + picturesOf(target), "spring spring_top spring_target ");
}

TEST_F(Sprites, a_piece_with_an_explosion_of_its_own_plays_it_once) {
    board("gF").where('F', "firework").define("firework", R"({
        "type": "firework", "color": "any", "flags": 24, "textures": {"layer_0": "pearl"},
        "effectData": {"explosion": {"asset": "Splasher_", "fps": 12.5, "scaleX": 0, "scaleY": 2}}})");
    show();
    Singleton::gameEffectManager().explodeEffect(spriteAt(1, 0), 1);
    // A `scaleX` of 0 would make the explosion invisible. The clip is expected to have 1 there,
    // while the `scaleY` of 2 is kept.
    const auto& clip = dynamic_cast<rt::FrameClip&>(view().effectsContainer().childAt(0));
    EXPECT_EQ(std::tuple(clip.position(), clip.scaleX(), clip.scaleY()),
              std::tuple(view().centreOf({1, 0}), 1.f, 2.f));
    ground.wait(0.15);  // 6 pictures at 30 fps take 0.2 s: an `fps` that is no whole number is ignored
    EXPECT_EQ(view().effectsContainer().numChildren(), 1);
    // Now 0.25 s have passed. At 12.5 fps the six pictures would take 0.48 s and the clip would
    // still be here.
    ground.wait(0.1);
    EXPECT_EQ(view().effectsContainer().numChildren(), 0);
}

}  // namespace
