/*
 * Draws small scenes in a 200 by 200 window and compares pixels, frame statistics and heard events
 * with what the scene should give. Most tests put objects on the stage, call picture() for the
 * drawn result and read spots chosen just inside or outside an edge. Several count how often a
 * texture's loader runs, which tells a page that was kept or moved from one that was decoded
 * again. Touch and event tests append to one string, so the order of events is checked as well.
 */
#include "runtime/display/Quad.h"
#include "runtime/display/Shape.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/paint/ColorMatrix.h"
#include "runtime/paint/RenderTexture.h"
#include "runtime/paint/TexturePage.h"
#include "runtime/text/DecoratedText.h"
#include "runtime/text/TextLayout.h"
#include "runtime/touch/Input.h"
#include "support/Ground.h"

#include <atomic>
#include <future>
#include <thread>

using namespace rt;

namespace {

constexpr Color RED = 0xff0000, GREEN = 0x00ff00, BLUE = 0x0000ff, BLACK = 0;

Color colorAt(const Bitmap& picture, int x, int y) {
    const Pixel pixel = picture.at(x, y);
    return Color(pixel.r << 16 | pixel.g << 8 | pixel.b);
}

struct Display : testing::Test, test::Ground {
    Display() : Ground({.windowSize = {200, 200}}) {}

    static Quad& quadIn(Container& parent, Rect place, Color color, std::string_view name = "") {
        Quad& quad = parent.add<Quad>(place.width, place.height, color);
        quad.setPosition(place.origin());
        quad.setName(name);
        return quad;
    }

    Ref<test::Probe> probe = make<test::Probe>();
    std::string heard;
};

TEST_F(Display, bounds_and_points_follow_the_tree) {
    auto& group = stage().add<Container>();
    // A quarter turn maps (x, y) to (-y, x). The quad spans x 10 to 50 and y 0 to 20 in the group,
    // so on the stage it spans x 80 to 100 and y 110 to 150.
    Quad& quad = quadIn(group, {10, 0, 40, 20}, RED);
    group.setPosition(100, 100);
    group.setRotation(PI / 2 + 2 * PI);
    EXPECT_NEAR(group.rotation(), PI / 2, 1e-5);
    EXPECT_NEAR(quad.globalBounds().x, 80, 1e-3);
    EXPECT_NEAR(quad.globalBounds().height, 40, 1e-3);
    EXPECT_NEAR(quad.globalToLocal({100, 150}).x, 40, 1e-3);

    // Passing through zero must not lose the natural width of 40, from which the scale is worked
    // out: 80 / 40 gives 2.
    quad.setWidth(0);
    quad.setWidth(80);
    EXPECT_EQ(quad.scaleX(), 2);

    const Point corner = quad.localToGlobal({40, 20});
    quad.movePivot({20, 10});
    stage().adoptInPlace(quad);
    EXPECT_NEAR((quad.localToGlobal({40, 20}) - corner).length(), 0, 1e-3);
}

TEST_F(Display, pages_clips_and_added_light_share_one_draw_call) {
    // The clip belongs to the parent, so it stays upright while the image turns. (45, 45) is
    // inside both; (55, 45) is still on the image but past the clip's edge at 50.
    auto& window = stage().add<Container>();
    window.setClipRect(Rect{0, 0, 50, 50});
    window.add<Image>(Texture::fromBitmap(Bitmap(100, 100, {255, 0, 0, 255}))).setRotation(0.2f);
    quadIn(stage(), {20, 20, 100, 10}, BLUE).setBlendMode(BlendMode::Add);
    RenderTexture canvas({20, 20});
    canvas.draw(*make<Quad>(20, 10, BLUE));
    stage().add<Image>(canvas.texture()).setPosition(0, 100);

    const Bitmap shown = picture();
    EXPECT_EQ(colorAt(shown, 45, 45), RED);
    EXPECT_EQ(colorAt(shown, 55, 45), BLACK);
    EXPECT_EQ(colorAt(shown, 30, 25), RED | BLUE);
    EXPECT_EQ(colorAt(shown, 10, 105), BLUE);
    EXPECT_EQ(colorAt(shown, 10, 115), BLACK);
    // A bitmap page, a painted page, a plain quad, a clip and an additive blend must fit in one
    // batch. State that splits them raises this count.
    EXPECT_EQ(runtime().stats().drawCalls, 1);
}

TEST_F(Display, pages_drawn_longest_ago_give_way_and_come_back_but_painted_ones_stay) {
    // This page is off the screen for the whole loop below and so is the one drawn longest ago. It
    // has no loader to bring it back, so it must keep its place.
    RenderTexture canvas({2000, 2000}, 1);
    canvas.draw(*make<Quad>(50, 50, GREEN), {});
    auto& image = stage().add<Image>(canvas.texture());
    picture();

    std::vector<int> loads(7);
    std::vector<Texture> pages;
    for (std::uint8_t blue = 0; blue < loads.size(); ++blue)
        pages.push_back(Texture::lazy(2000, 2000, 1, [&loads, blue] {
            ++loads[blue];
            return Bitmap(2000, 2000, {0, 0, blue, 255});
        }));
    // Page 0 returns after at most two others, stays recent and is decoded once. Page 1 is shown
    // second and then not until the end, when later pages have pushed it out, so it is decoded
    // twice.
    for (const int page : {0, 1, 2, 0, 3, 0, 4, 5, 0, 6, 1}) {
        image.setTexture(pages[page]);
        EXPECT_EQ(colorAt(picture(), 20, 20), Color(page));
    }
    EXPECT_EQ(loads[0], 1);
    EXPECT_EQ(loads[1], 2);
    EXPECT_EQ(runtime().stats().textureLayers, PageStore::USUAL_LAYERS);

    image.setTexture(canvas.texture());
    EXPECT_EQ(colorAt(picture(), 20, 20), GREEN);
}

TEST_F(Display, what_shows_is_moved_together_before_it_takes_more_memory) {
    constexpr int LAYERS = PageStore::USUAL_LAYERS;
    int loads = 0;
    const auto show = [&](float x, int height, std::uint8_t blue) -> Image& {
        Image& image = stage().add<Image>(Texture::lazy(2000, height, 1, [&loads, height, blue] {
            ++loads;
            return Bitmap(2000, height, {0, 0, blue, 255});
        }));
        image.setX(x);
        return image;
    };
    const auto expectAllColors = [this] {
        const Bitmap shown = picture();
        // Later images cover earlier ones from their own x onwards, so only a narrow strip of an
        // image stays in sight. Column x + 2 falls in it: the image at 10 must show blue 10 at
        // column 12.
        for (const auto& image : stage().children())
            EXPECT_EQ(colorAt(shown, int(image->x()) + 2, 20), Color(image->x())) << image->x();
    };

    // Two pages fill a layer. One of each pair is removed, which leaves half of every layer free.
    std::vector<Image*> halves;
    for (int i = 0; i < 2 * LAYERS; ++i) halves.push_back(&show(float(5 * i), 1000, std::uint8_t(5 * i)));
    expectAllColors();
    for (int i = 1; i < 2 * LAYERS; i += 2) halves[i]->removeFromParent();
    // The count now covers the next picture alone. The page 2000 high needs a whole layer, which
    // is free only once the remaining halves are put together. One load means that those were
    // copied, not decoded again.
    loads = 0;
    show(100, 2000, 100);
    expectAllColors();
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(runtime().stats().textureLayers, LAYERS);
    EXPECT_EQ(runtime().stats().drawCalls, 1);

    // Pages that do not fit get spare layers. The last of these pages is painted, and cannot be loaded again.
    // So it must move to a usual layer before its spare layer is freed.
    for (int i = 1; i <= LAYERS; ++i) show(float(100 + 5 * i), 2000, std::uint8_t(100 + 5 * i));
    // Colour 180 is plain blue, equal to the x given below, so the painted page passes the same
    // check as the loaded ones.
    RenderTexture canvas({2000, 2000}, 1);
    canvas.draw(*make<Quad>(2000, 2000, 180));
    stage().add<Image>(canvas.texture()).setX(180);
    expectAllColors();
    EXPECT_GT(runtime().stats().textureLayers, LAYERS);
    while (stage().numChildren() > 3) stage().childAt(0).removeFromParent();
    // The last three images stay, the painted one among them. After sixty frames the spare layers
    // must be gone, and no loads may have been needed to empty them.
    loads = 0;
    for (int frame = 0; frame < 60; ++frame) runtime().draw();
    expectAllColors();
    EXPECT_EQ(loads, 0);
    EXPECT_EQ(runtime().stats().textureLayers, LAYERS);
    EXPECT_EQ(runtime().stats().drawCalls, 1);
}

TEST_F(Display, pages_that_a_still_shows_give_way_to_the_next_screen) {
    const auto showPages = [this](std::uint8_t blue) {
        for (int i = 1; i < PageStore::USUAL_LAYERS; ++i)
            stage().add<Image>(Texture::lazy(2000, 2000, 1, [blue] {
                return Bitmap(2000, 2000, {0, 0, blue, 255});
            }));
    };
    showPages(100);
    picture();
    // Drawing the stage here uses the blue 100 pages once more, but the still then holds its own
    // pixels. If those pages were kept, the blue 200 ones would push the layer count above the
    // usual.
    RenderTexture still(stage().size(), 1);
    still.draw(stage());
    stage().removeChildren();
    showPages(200);
    stage().add<Image>(still.texture());
    EXPECT_EQ(colorAt(picture(), 20, 20), Color(100));
    EXPECT_EQ(runtime().stats().textureLayers, PageStore::USUAL_LAYERS);
}

TEST_F(Display, pictures_stay_what_they_are_however_crowded_the_frames) {
    constexpr int PICTURES = 7 * PageStore::USUAL_LAYERS, PER_ROW = 10, SIDE = 20, STEPS = 20;
    constexpr int POINTS[] = {1, 6, 12, 17};  // two in each half of a side
    struct Shown {
        Image* image;
        int color = 0;
    };
    // Each page has its own green, and each of its quarters its own blue.
    const auto colorOf = [](int color, int quarter) { return Color(color % 256 << 8 | (quarter + 1) * 60); };
    Random random(7);
    std::vector<Shown> pictures(PICTURES);
    int colors = 0;

    const auto load = [&](int width, int height) {
        // The colour is fixed when load is called, not when the page is decoded, so a page that is
        // decoded a second time looks the same.
        return Texture::lazy(width, height, 1, [colorOf, width, height, color = ++colors] {
            Bitmap bitmap(width, height);
            for (int y = 0; y < height; ++y) {
                // Only rows 0 and height / 2 are worked out, and the others copy the row above. So
                // y > 0 is enough below to mean the lower half.
                if (y != 0 && y != height / 2) {
                    std::copy_n(&bitmap.at(0, y - 1), width, &bitmap.at(0, y));
                    continue;
                }
                for (int x = 0; x < width; ++x) {
                    const Color here = colorOf(color, 2 * (y > 0) + (x >= width / 2));
                    bitmap.at(x, y) = {0, std::uint8_t(here >> 8), std::uint8_t(here), 255};
                }
            }
            return bitmap;
        });
    };
    const auto renew = [&](Shown& shown) {
        const int width = random.chance(0.3) ? 2000 : 100 + random.below(900);
        const int height = random.chance(0.2) ? 1900 : 100 + random.below(1100);
        const Shown& other = random.pick(pictures);
        // While the pictures are first filled, those further on have colour 0 and no image yet,
        // and cannot serve as a source.
        if (&other != &shown && other.color > 0 && random.chance(0.4)) {
            const auto copy = make<Image>(other.image->texture());
            copy->setBox({float(width), float(height)});
            // The copy is painted and has no loader, so its page can be moved but not decoded
            // again. Its texture outlives this local canvas.
            RenderTexture canvas(copy->box(), 1);
            canvas.draw(*copy);
            shown.image->setTexture(canvas.texture());
            shown.color = other.color;
        } else {
            shown.image->setTexture(load(width, height));
            shown.color = colors;
        }
        shown.image->setBox({SIDE, SIDE});
    };
    for (int i = 0; i < PICTURES; ++i) {
        pictures[i].image = &stage().add<Image>();
        pictures[i].image->setPosition(float(i % PER_ROW * SIDE), float(i / PER_ROW * SIDE));
        renew(pictures[i]);
    }

    int crowded = 0, mistakes = 0;
    for (int step = 0; step < STEPS && mistakes == 0; ++step) {
        const double share = random.between(0.1, 0.7);
        for (Shown& shown : pictures) {
            if (random.chance(0.2)) renew(shown);
            if (random.chance(0.4)) shown.image->setVisible(random.chance(share));
        }
        for (int frames = random.below(40); frames > 0; --frames) runtime().paint();
        const Bitmap seen = picture();
        crowded += runtime().stats().textureLayers > PageStore::USUAL_LAYERS;
        for (const Shown& shown : pictures) {
            if (!shown.image->visible()) continue;
            for (int i = 0; i < 16; ++i) {
                // Sixteen points, four in each quarter. With i = 6 the point is (12, 6) and the
                // quarter 0 * 2 + 2 / 2 = 1, the upper right. With i = 13 it is (6, 17) and
                // quarter 2, the lower left.
                const Point at = shown.image->position() + Point{float(POINTS[i % 4]), float(POINTS[i / 4])};
                mistakes +=
                    colorAt(seen, int(at.x), int(at.y)) != colorOf(shown.color, i / 8 * 2 + i % 4 / 2);
            }
        }
        EXPECT_EQ(mistakes, 0) << "in step " << step;
    }
    // Unless some step went above the usual number of layers, the run has not tested crowded
    // frames at all.
    EXPECT_GT(crowded, 0);
}

TEST_F(Display, preloaded_pictures_are_decoded_once_and_beside_the_game) {
    std::atomic<int> loads = 0;
    std::thread::id decoder;
    // The loader may run on another thread. That is why loads is atomic, and why decoder is read
    // only after the page has stopped needing work.
    const auto preload = [](Function<Bitmap()> load) {
        Texture texture = Texture::lazy(2000, 2000, 1, std::move(load));
        texture.page().allowLoadingAhead();
        texture.preload();
        return texture;
    };
    const auto drawUntilLoaded = [this](const Texture& texture) {
        while (texture.page().needsWork()) runtime().draw();
    };
    const Texture damaged = preload([]() -> Bitmap { throw LoadError("a torn file"); });
    const Texture soon = preload([&] {
        ++loads;
        decoder = std::this_thread::get_id();
        return Bitmap(2000, 2000, {0, 255, 0, 255});
    });
    // A loader that throws LoadError must also leave its page with no work to do, or this loop
    // would not end.
    drawUntilLoaded(damaged);
    drawUntilLoaded(soon);
    EXPECT_NE(decoder, std::this_thread::get_id());
    stage().add<Image>(soon);
    EXPECT_EQ(colorAt(picture(), 20, 20), GREEN);
    EXPECT_EQ(loads, 1);

    // A texture that is dropped while it is decoded waits for the decoder.
    std::promise<void> begun;
    std::atomic<bool> ended = false;
    // The loader refers to begun and ended on this stack, so it must not outlast the texture. The
    // wait for begun proves that decoding has started, and the sleep gives a reset() that does not
    // wait time to find ended still false.
    std::optional<Texture> dropped = preload([&] {
        begun.set_value();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        ended = true;
        return Bitmap(2000, 2000);
    });
    runtime().draw();
    begun.get_future().wait();
    dropped.reset();
    EXPECT_TRUE(ended);

    // A preload neither pushes out what is shown nor makes the memory grow.
    for (int i = 1; i < PageStore::USUAL_LAYERS; ++i)
        stage().add<Image>(Texture::lazy(2000, 2000, 1, [] { return Bitmap(2000, 2000); }));
    picture();
    // The page of soon is still on the stage and takes the one layer that the loop leaves. With no
    // room left, this loader must not run.
    const Texture tooMuch = preload([&] { return ++loads, Bitmap(2000, 2000); });
    for (int frame = 0; frame < 3; ++frame) runtime().draw();
    EXPECT_TRUE(tooMuch.page().needsWork());
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(runtime().stats().textureLayers, PageStore::USUAL_LAYERS);
}

TEST_F(Display, masks_nest_and_a_colour_matrix_recolours) {
    auto& outer = stage().add<Container>();
    outer.setMask(make<Quad>(100, 200));
    const auto disc = make<Shape>();
    disc->addCircle({100, 50}, 40, {});
    // The disc spans x 60 to 140 and the outer mask ends at 100, so (120, 50) is only in the disc.
    // (65, 15) is about 49.5 from the centre, outside the radius of 40.
    quadIn(outer, {0, 0, 200, 100}, RED).setMask(disc);
    quadIn(outer, {0, 100, 200, 100}, GREEN).setColorMatrix(ColorMatrix::saturation(-1));

    const Bitmap shown = picture();
    EXPECT_EQ(colorAt(shown, 80, 50), RED);
    EXPECT_EQ(colorAt(shown, 120, 50), BLACK);
    EXPECT_EQ(colorAt(shown, 65, 15), BLACK);
    // Grey 0x96 is 150, about 0.59 of 255, which is the weight of green in the brightness.
    EXPECT_EQ(colorAt(shown, 10, 150), 0x969696u);
    EXPECT_EQ(colorAt(shown, 150, 150), BLACK);
}

TEST_F(Display, a_render_texture_keeps_what_was_drawn_and_erased) {
    stage().setColor(BLUE);
    RenderTexture canvas({100, 100});
    stage().add<Image>(canvas.texture());
    canvas.draw(*make<Quad>(100, 60, RED));
    picture();
    const auto hole = make<Quad>(20, 20);
    hole->setBlendMode(BlendMode::Erase);
    canvas.draw(*hole, Matrix::translation({10, 10}));

    const Bitmap shown = picture();
    EXPECT_EQ(colorAt(shown, 50, 10), RED);
    EXPECT_EQ(colorAt(shown, 20, 20), BLUE);
    EXPECT_EQ(colorAt(shown, 50, 80), BLUE);

    canvas.clear();
    EXPECT_EQ(colorAt(picture(), 50, 10), BLUE);
}

TEST_F(Display, a_shape_is_touched_only_where_it_is_filled) {
    auto& shape = stage().add<Shape>();
    shape.addCircle({50, 50}, 50, {});
    shape.addRect({100, 0, 60, 20}, {}, 50);
    EXPECT_EQ(shape.bounds(), (Rect{0, 0, 160, 100}));
    // (5, 5) is about 63.6 from the circle's centre and (130, 40) is below the rectangle. Both lie
    // within the bounds, so a test of the bounds alone would accept them.
    for (const Point inside : {Point{50, 5}, Point{130, 10}}) EXPECT_TRUE(shape.hitTest(inside));
    for (const Point outside : {Point{5, 5}, Point{130, 40}}) EXPECT_FALSE(shape.hitTest(outside));
}

TEST_F(Display, a_frame_is_hollow_and_lies_along_the_edge) {
    auto& shape = stage().add<Shape>();
    shape.addFrame({20, 20, 100, 60}, 8, {RED}, 20);
    EXPECT_EQ(shape.localBounds(), (Rect{16, 16, 108, 68}));
    const Bitmap picture = this->picture();
    // The line reaches 4 to either side of the edge. Around the corner's centre at (40, 40) it
    // covers distances 16 to 24: (26, 26) is at 19.8, while (18, 18) is at 31.1 and (34, 34) at
    // 8.5.
    for (const Point on : {Point{70, 18}, {70, 22}, {18, 50}, {122, 50}, {26, 26}})
        EXPECT_EQ(colorAt(picture, int(on.x), int(on.y)), RED);
    for (const Point off : {Point{70, 50}, {70, 14}, {70, 26}, {18, 18}, {34, 34}})
        EXPECT_EQ(colorAt(picture, int(off.x), int(off.y)), BLACK);
}

TEST_F(Display, letters_glow_outwards_and_inwards_throw_shadows_and_lean) {
    auto& text = stage().add<DecoratedText>(200, 200, "\u25a0", TextFormat{.size = 100, .color = GREEN});
    const Bitmap plain = picture();
    int left = 0, top = 0;
    while (colorAt(plain, left, 100) != GREEN) ++left;
    while (colorAt(plain, 100, top) != GREEN) ++top;

    const TextGlow glow{.color = RED, .strength = 20, .blur = {16, 16}};
    TextGlow inner = glow, knockout = glow, shadow{.color = RED, .blur = {}, .offset = {-8, 0}};
    // Each copy gets one switch. The shadow is an unblurred red copy moved 8 to the left, so with
    // the text hidden it covers both left - 4 and left + 3.
    inner.inner = knockout.knockout = shadow.hidesText = true;
    struct Case {
        DecoratedText::Decoration decoration;
        // Left of the square, inside its left edge, and in its upper left corner.
        Color outside, inside, corner;
    };
    const Case cases[] = {
        {{.glows = {glow}}, RED, GREEN, GREEN},     {{.glows = {inner}}, BLACK, RED, RED},
        {{.glows = {knockout}}, RED, BLACK, BLACK}, {{.glows = {shadow}}, RED, RED, RED},
        {{.italic = true}, BLACK, GREEN, BLACK},
    };
    for (const auto& [decoration, outside, inside, corner] : cases) {
        text.setDecoration(decoration);
        const Bitmap picture = this->picture();
        // The lean moves higher rows further right, which empties the upper left corner. So the
        // leaning square is probed lower down and further in, where it is still filled.
        const int row = decoration.italic ? 130 : 100, column = left + (decoration.italic ? 12 : 3);
        EXPECT_EQ(colorAt(picture, left - 4, row), outside);
        EXPECT_EQ(colorAt(picture, column, row), inside);
        EXPECT_EQ(colorAt(picture, left + 3, top + 3), corner);
    }
}

TEST_F(Display, loose_letters_stand_side_by_side_whatever_their_bytes) {
    const auto& word = stage().add<LooseText>("aЖ b", TextFormat{.size = 30});
    ASSERT_EQ(word.numChildren(), 4);
    for (int letter = 1; letter < 4; ++letter)
        EXPECT_GT(word.childAt(letter).x(), word.childAt(letter - 1).x() + 5);
}

TEST_F(Display, a_sliced_atlas_entry_keeps_its_corners_and_its_trimmed_border) {
    Bitmap page(64, 64, {255, 0, 0, 255});
    for (int i = 0; i < 10 * 10; ++i) page.at(20 + i % 10, 20 + i / 10) = {0, 255, 0, 255};
    // The entry is 40 wide: 30 from the page and a trimmed border of 5 on either side. Slices of
    // 15 count from that full frame, so the middle 10 are exactly the green square.
    const Texture entry = Texture::fromBitmap(page).region({10, 10, 30, 30}, Rect{-5, -5, 40, 40});
    stage().add<NineSlice>(entry.withSlices({15, 15, 15, 15})).setSize(200, 100);

    const Bitmap shown = picture();
    // The border and corners keep their size: the border starts at 195, the red edge at 185, and
    // the stretched green middle lies before that.
    EXPECT_EQ(colorAt(shown, 197, 50), BLACK);
    EXPECT_EQ(colorAt(shown, 190, 50), RED);
    EXPECT_EQ(colorAt(shown, 165, 75), GREEN);
}

TEST_F(Display, a_still_screen_is_not_drawn_again) {
    auto& score = stage().add<TextField>(100, 40, "10");
    runtime().draw();
    runtime().draw();
    EXPECT_EQ(runtime().stats().framesDrawn, 1);
    score.setText("11");
    runtime().draw();
    EXPECT_EQ(runtime().stats().framesDrawn, 2);

    RenderTexture canvas({20, 20});
    stage().add<Image>(canvas.texture());
    runtime().draw();
    // Painting on a shown canvas must wake the screen, but only once. The added image made frame
    // 3, this makes frame 4, and the two draws after it add nothing.
    canvas.draw(*make<Quad>(20, 20, RED));
    for (int frame = 0; frame < 3; ++frame) runtime().draw();
    EXPECT_EQ(runtime().stats().framesDrawn, 4);
}

TEST_F(Display, pictures_and_text_come_back_in_a_new_graphics_context) {
    stage().add<Image>(Texture::fromBitmap(Bitmap(50, 50, {255, 0, 0, 255})));
    stage().add<TextField>(100, 40, "Juice").setY(60);
    RenderTexture canvas({20, 20});
    stage().add<Image>(canvas.texture()).setX(100);
    const auto paintCanvas = [&] { canvas.draw(*make<Quad>(20, 20, GREEN)); };
    paintCanvas();
    // The painted pixels go with the old graphics context, so a listener paints them again. The
    // bitmap image and the text must return without such help.
    probe->on(stage(), TEXTURES_RESTORED, paintCanvas);

    const Bitmap before = picture();
    runtime().restoreGraphics();
    EXPECT_TRUE(picture().pixels == before.pixels);
}

TEST_F(Display, children_of_something_that_leaves_as_it_arrives_do_not_think_they_are_on_stage) {
    const auto page = make<Container>();
    // The page leaves while its arrival is still being announced. Its child is off the stage
    // before its own turn comes, so the child's listener must stay silent.
    probe->on(*page, ADDED_TO_STAGE, [&] { page->removeFromParent(); });
    probe->on(quadIn(*page, {0, 0, 1, 1}, RED), ADDED_TO_STAGE, [&] { heard += "added"; });
    stage().addChild(page);
    EXPECT_EQ(heard, "");
}

TEST_F(Display, text_wraps_shrinks_and_finds_a_font_for_every_script) {
    const TextFormat format{.font = "Dosis", .size = 30};
    for (const char* text :
         {"Serve every customer", "Обслужи всех гостей", "すべてのお客さんにジュースを出そう。",
          "모든 손님에게 주스를 주세요", "Unaussprechlichkeitsbeauftragte\xff"}) {
        stage().removeChildren();
        auto& field = stage().add<TextField>(150, 60, text, format);
        field.setAutoScale(true);
        EXPECT_FALSE(field.overflows()) << text;
        EXPECT_LT(field.shownSize(), 30) << text;
        EXPECT_LE(field.textBounds().width, 150.1f) << text;
        EXPECT_GT(std::ranges::count_if(picture().pixels, [](Pixel pixel) { return pixel.r > 128; }), 150)
            << text;
    }
    EXPECT_THAT(complaints(), testing::IsEmpty());
}

TEST_F(Display, japanese_breaks_between_phrases_where_there_is_room) {
    const TextFormat format{.font = "Dosis", .size = 30};
    struct Case {
        const char* text;
        float height;
        std::size_t firstLine;
    };
    // The width of 165 holds five characters. At height 300 the first line ends with the phrase
    // これは; at 70 it is filled to five instead. ナブリー stays whole even then, and お客, a number with
    // its counter, and a bracket with its content are not parted either.
    for (const auto& [text, height, firstLine] :
         {Case{"これは小さな町です", 300, 3}, Case{"これは小さな町です", 70, 5},
          Case{"これはナブリーです", 70, 3}, Case{"つぎのお客さんです", 300, 3},
          Case{"もっとならべよう", 300, 5}, Case{"入口大小30枚", 300, 4}, Case{"入口大小（町）", 300, 4}}) {
        TextLayout layout;
        layout.arrange(text, format, {.width = 30 * 5.5f, .height = height});
        EXPECT_EQ(layout.lines.front().end, firstLine) << text << " in " << height;
    }
}

TEST_F(Display, centred_lines_are_about_as_long_as_each_other) {
    TextFormat format{.font = "Dosis", .size = 30};
    const std::string text = "Four in a line make an arrow. Match it to fire it!";
    const auto lastWords = [&](HAlign align) {
        format.hAlign = align;
        TextLayout layout;
        layout.arrange(text, format, {.width = 560.f, .height = 300.f});
        EXPECT_EQ(layout.lines.size(), 2U);
        return text.substr(layout.glyphs[layout.lines.back().begin].byte);
    };
    // Aligned left, the first line takes all that fits. Centred, the break comes earlier and
    // leaves lines of 22 and 27 characters.
    EXPECT_EQ(lastWords(HAlign::Left), "it!");
    EXPECT_EQ(lastWords(HAlign::Center), "arrow. Match it to fire it!");
}

TEST_F(Display, the_topmost_touchable_object_gets_the_finger_and_keeps_it) {
    auto& board = stage().add<Container>();
    board.setClipRect(Rect{0, 0, 100, 100});
    quadIn(board, {0, 0, 200, 200}, RED, "tile");
    Quad& piece = quadIn(board, {0, 0, 50, 50}, GREEN, "piece");
    quadIn(stage(), {0, 0, 200, 200}, BLUE).setTouchable(false);
    probe->on(board, TOUCH, [&](const Touch& touch) {
        if (touch.phase == TouchPhase::Ended)
            heard += touch.target->name() + (touch.cancelled ? " cancelled," : ",");
    });
    probe->on(board, TAPPED, [&] { heard += "tap,"; });

    // (150, 150) is on the tile but outside the clip, so it hits nothing. The swipe starts on the
    // piece and ends off the board: the piece still gets the end, but no tap follows.
    tap(Point{150, 150});
    tap(Point{80, 80});
    swipe({10, 10}, {190, 190});
    EXPECT_EQ(std::exchange(heard, ""), "tile,tap,piece,");

    runtime().input().press({10, 10});
    const Handle lock = probe->lockInput();
    wait(0.1);
    tap(Point{10, 10});
    EXPECT_EQ(std::exchange(heard, ""), "piece cancelled,");

    lock.cancel();
    board.setName("board");
    runtime().input().press({10, 10});
    // The pressed piece is gone before the release, so the end of the touch goes to its former
    // parent, and no tap is reported.
    piece.removeFromParent();
    runtime().input().release({10, 10});
    EXPECT_EQ(heard, "board,");
}

}  // namespace
