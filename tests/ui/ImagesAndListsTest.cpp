/*
 * Checks images that repeat or mask, and containers that place or scroll their children. Each test
 * builds a small stage with test::Ground, sets sizes that can be worked out by hand, and compares
 * positions, quad counts or flags with those numbers. Where drawing matters the test paints one
 * frame and reads the number of quads from the runtime's statistics.
 */
#include "runtime/controls/Button.h"
#include "runtime/display/Quad.h"
#include "runtime/paint/RenderTexture.h"
#include "runtime/touch/Input.h"
#include "support/Ground.h"
#include "ui/images/Parallax.h"
#include "ui/images/PixelMaskDisplayObject.h"
#include "ui/images/TiledScaleImages.h"
#include "ui/lists/DataGridLayout.h"
#include "ui/lists/ScrollingContainer.h"

namespace {

using namespace game;
using rt::make;

TEST(Parallax, wraps_by_whole_tiles_along_its_direction_only) {
    test::Ground ground;
    const auto pattern = make<rt::Image>(rt::RenderTexture({100, 40}, 1).texture());
    const auto strip = make<Parallax>(*pattern, 300.f);
    strip->changeTexture(pattern->texture());
    EXPECT_FALSE(pattern->visible());
    ASSERT_EQ(strip->numChildren(), 1);
    // One tile of 100 extends beyond each end of the 300 that are to be covered, so the strip can
    // move by a tile without showing a gap.
    EXPECT_EQ(strip->localBounds(), (rt::Rect{-100, 0, 500, 40}));

    // Whole tiles of 100 are added or taken away: -1230 + 13 * 100 = 70. A shift of exactly one
    // tile stays 100 and does not become 0.
    for (const auto& [moved, wrapped] :
         {std::pair{150.f, 50.f}, {-20.f, 80.f}, {100.f, 100.f}, {-1230.f, 70.f}}) {
        strip->setPosition(moved, 500);
        strip->checkBounds();
        EXPECT_EQ(strip->position(), (rt::Point{wrapped, 500}));
    }
    const auto upright = make<Parallax>(*pattern, 80.f, Parallax::VERTICAL);
    upright->setPosition(500, 90);
    upright->checkBounds();
    // Two tiles of 40 are taken from 90, while the 500 across the direction stays.
    EXPECT_EQ(upright->position(), (rt::Point{500, 10}));
}

TEST(TiledImages, only_the_middle_repeats) {
    test::Ground ground;
    const rt::Texture texture = rt::RenderTexture({30, 28}, 1).texture();
    const rt::Margins grid{10, 10, 10, 10};
    const auto quadsOf = [&](rt::Ref<TiledScale9Image> image) {
        image->setSize(100, 44);
        // The stage is emptied first, so that only the quads of this image are counted.
        ground.stage().removeChildren();
        ground.stage().addChild(image);
        ground.runtime().paint();
        return ground.runtime().stats().quads;
    };
    // The margins leave a middle of 10 by 8 in the texture and of 80 by 24 in the image, which
    // takes 8 * 3 tiles. The corners and edges are one quad each, 8 in all. In the three-part
    // image only the width repeats, with 8 tiles between two ends.
    EXPECT_EQ(quadsOf(make<TiledScale9Image>(texture, grid)), 8 + 8 * 3);
    EXPECT_EQ(quadsOf(make<TiledScale3Image>(texture, TiledScale3Image::Direction::Horizontal, grid)), 2 + 8);
}

TEST(PixelMask, needs_a_mask_with_an_area_and_shows_nothing) {
    test::Ground ground;
    auto& masked = ground.stage().add<PixelMaskDisplayObject>();
    masked.add<rt::Quad>(50.f, 50.f);
    masked.setInverted(true);
    EXPECT_FALSE(masked.textures());
    masked.setPixelMask(make<rt::Quad>(20.f, 10.f));
    // The mask that is refused does not replace the earlier one, whose size of 20 by 10 is still
    // found below.
    EXPECT_THROW(masked.setPixelMask(make<rt::Quad>(0.f, 10.f)), rt::LoadError);
    EXPECT_EQ(masked.textures()->mask.texture().size(), (rt::Size{20, 10}));
    ground.runtime().paint();
    EXPECT_EQ(ground.runtime().stats().quads, 0);
}

TEST(DataGrid, buttons_of_the_first_row_set_their_columns_and_a_row_may_end_early) {
    test::Ground ground;
    auto& grid = ground.stage().add<DataGridLayout>();
    grid.setColumnCount(3);
    grid.setColumnGap(5);
    grid.setRowGap(2);
    grid.add<rt::Button>("+").setSize(60, 20);
    for (const float height : {30.f, 10.f, 10.f, 10.f, 10.f}) grid.add<rt::Quad>(1.f, height);
    // Child 4 is the second in its row, so child 5 starts a third row instead of filling the last
    // column.
    grid.layoutDataOf(grid.childAt(4)).setForceEndOfRow(true);

    // The button fixes the first column at 60. The other two share 420 - 60 - 2 * 5 = 350, so each
    // is 175 wide. The rows are as high as their highest child: 30 + 2 + 10 + 2 + 10 = 54.
    EXPECT_EQ(grid.box(), (rt::Size{420, 54}));
    const rt::Rect places[] = {{0, 0, 60, 20},  {65, 0, 175, 30},  {245, 0, 175, 10},
                               {0, 32, 60, 10}, {65, 32, 175, 10}, {0, 44, 60, 10}};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(grid.childAt(i).bounds(), places[i]) << i;
}

TEST(DataGrid, a_span_comes_from_its_function_else_from_the_device) {
    test::Ground ground;
    const auto data = make<MultiColumnGridLayoutData>();
    data->setSpan(0);
    data->setSpanTablet(3);
    // In the first window the tablet's span has no effect, and the span of 0 counts as 1.
    EXPECT_EQ(data->getSpan(), 1);
    data->setSpanPhone(2);
    EXPECT_EQ(data->getSpan(), 2);
    ground.runtime().resizeWindow({1600, 900});
    EXPECT_EQ(data->getSpan(), 3);

    // The function counts its calls, so its result tells whether it ran again. Cached, it gives 1
    // + 1; uncached, the sum would be 3.
    data->setSpanFunction([calls = 0]() mutable { return ++calls; });
    data->setCacheSpanFunctionResult(true);
    EXPECT_EQ(data->getSpan() + data->getSpan(), 2);
    // Switching the cache off drops the stored result, so the next call gives 2 and not the old 1.
    data->setCacheSpanFunctionResult(false);
    data->setCacheSpanFunctionResult(true);
    EXPECT_EQ(data->getSpan(), 2);
}

TEST(ScrollingContainer, tells_a_tap_from_a_scroll) {
    struct Rows : IScrollItemFactory {
        rt::Ref<rt::DisplayObject> createScrollItem(std::string_view name) override {
            return name == "row" ? make<rt::Quad>(200.f, 300.f) : nullptr;
        }
    };
    test::Ground ground;
    auto& list = ground.stage().add<ScrollingContainer>(std::make_unique<Rows>());
    list.setSize(200, 400);
    // The factory returns null for the second name, and the list leaves that item out.
    for (const char* name : {"row", "nothing", "row"}) list.addScrollItem(name);
    EXPECT_EQ(list.content().numChildren(), 2);
    // Before the first touch the answer is already true; only a touch that does not scroll makes
    // it false.
    EXPECT_TRUE(list.scrolledSinceTouchBegin());
    ground.tap({100, 100});
    EXPECT_FALSE(list.scrolledSinceTouchBegin());
    ground.swipe({100, 300}, {100, 200});
    EXPECT_TRUE(list.scrolledSinceTouchBegin());
}

}  // namespace
