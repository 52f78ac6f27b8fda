#include "data/formats/Json.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/layout/LayoutBuilder.h"
#include "runtime/text/TextField.h"
#include "support/Ground.h"

namespace {

using namespace rt;
using testing::HasSubstr;

class LayoutDocument : public testing::Test, public LayoutSource {
protected:
    Texture texture(std::string_view name) override {
        const Texture plain = Texture::lazy(40, 20, 1, [] { return Bitmap(); });
        return name == "sliced" ? plain.withSlices({8, 8, 8, 8}) : plain;
    }
    std::vector<Texture> textures(std::string_view name) override { return {texture(name), texture(name)}; }
    Value style(std::string_view name) override { return styles[name]; }
    void localize(DisplayObject& object, std::string_view key) override {
        dynamic_cast<TextField&>(object).setText("<" + std::string(key) + ">");
    }

    Ref<LayoutRoot> build(const std::string& children, const Binder& binder = {},
                          const std::string& more = "") {
        return buildLayout(parseJson("{" + more + R"("layout": {"children": [)" + children + "]}}"), *this,
                           binder);
    }

    test::Ground ground;
    Value styles = parseJson(R"({
        "sign": {"size": [80, 30], "alpha": 0.5, "children": [{"cls": "TextField", "name": "words",
                                                                "localizeKey": "$label", "size": "$size"}]},
        "wideSign": {"style": "sign", "size": [200, 30]},
        "circle": {"style": "circle"},
        "doll": {"children": [{"style": "doll"}]}})");
};

TEST_F(LayoutDocument, the_long_form_is_built_trimmed_and_bound) {
    Quad* bar = nullptr;
    NineSlice* panel = nullptr;
    Image* absent = nullptr;
    Binder binder;
    binder.need("bar", bar);
    binder.need("panel", panel);
    binder.maybe("absent", absent);

    const auto root = build(R"(
        {"cls": "Quad", "constructorParams": [{"value": 10}, {"value": 20}, {"value": 255}],
         "params": {"name": "_bar", "x": 100, "y": 50}},
        {"cls": "Quad", "params": {"x": -500}, "customParams": {"forEditor": true}},
        {"cls": "Container", "params": {"x": 130, "y": 60}, "children": [
            {"cls": "Image", "customParams": {"customComponentClass": "NineSlice"}, "params": {"name": "panel",
             "texture": {"cls": "Texture", "texture": "plain", "scaleRatio": [0.25, 0.25, 0.5, 0.25]}}}]})",
                            binder);

    EXPECT_EQ(bar->bounds(), (Rect{0, 0, 10, 20}));
    EXPECT_EQ(bar->color(), 255u);
    EXPECT_EQ(panel->localToGlobal(), (Point{30, 10}));
    EXPECT_EQ(panel->margins(), (Margins{10, 5, 10, 10}));
    EXPECT_EQ(absent, nullptr);
}

TEST_F(LayoutDocument, the_short_form_centres_slices_and_fills_in_styles) {
    const auto root = build(R"({"texture": "sliced", "name": "panel", "at": [100, 100], "size": [300, 100]},
                               {"style": "wideSign", "name": "sign", "label": "hello", "alpha": 0.25})",
                            {}, R"("designWidth": 640, "frame": [0, 0, 640, 1136],)");

    ASSERT_TRUE(root->find<NineSlice>("panel"));
    EXPECT_EQ(root->find("panel")->bounds(), (Rect{-50, 50, 300, 100}));
    EXPECT_EQ(root->find<TextField>("words")->text(), "<hello>");
    EXPECT_EQ(root->find("sign")->width(), 200);
    EXPECT_EQ(root->find("sign")->alpha(), 0.25f);
    EXPECT_EQ(root->bounds(), (Rect{0, 0, 640, 1136}));
    EXPECT_FLOAT_EQ(root->scaleToFit({320, 2000}), 0.5f);
    EXPECT_EQ(root->scaleToFit({640, 1136}), 1);  // exactly 1, or thin lines would show at the window's edges
}

TEST_F(LayoutDocument, masks_clips_scrollers_and_tiles_are_built_as_described) {
    const auto root = build(R"(
        {"cls": "Mask", "name": "mask", "children": [{"cls": "Quad", "name": "stencil"}, {"cls": "Quad"}]},
        {"cls": "FrameClip", "name": "clip", "textures": "spark", "fps": 4},
        {"cls": "Scroller", "name": "scroller", "size": [100, 100], "children": [{"cls": "Quad", "size": [100, 250]}]},
        {"cls": "TiledThreeSlice", "name": "rail", "texture": "sliced", "size": [300, 20]},
        {"cls": "ThreeSlice", "name": "post", "size": [40, 100],
         "texture": {"cls": "Texture", "texture": "plain", "scaleRatio": [0.25, 0.75, "vertical"]}},
        {"cls": "ThreeSlice", "name": "beam",
         "texture": {"cls": "Texture", "texture": "plain", "scaleRatio": [0.25, 0.75, "horizontal"]}})");
    ground.stage().addChild(root);
    ground.wait(0.3);
    EXPECT_EQ(root->find<Container>("mask")->numChildren(), 1);
    EXPECT_EQ(root->find<FrameClip>("clip")->currentFrame(), 1);
    EXPECT_EQ(root->find<ScrollContainer>("scroller")->maxScrollPosition(), (Point{0, 150}));
    EXPECT_EQ(root->find("rail")->width(), 300);
    EXPECT_EQ(root->find<NineSlice>("post")->margins(), (Margins{0, 5, 0, 5}));
    EXPECT_EQ(root->find<NineSlice>("beam")->margins(), (Margins{10, 0, 10, 0}));
}

TEST_F(LayoutDocument, every_mistake_says_what_and_where) {
    const std::pair<const char*, const char*> MISTAKES[] = {
        {R"({"name": "_ok", "cls": "Quad"}, {"name": "_stranger"})", "Property name not defined: stranger"},
        {R"({"name": "other"})", "it has no \"_ok\""},
        {R"({"name": "_ok"})", "\"_ok\" is of the wrong class"},
        {R"({"name": "row", "children": [{}, {"cls": "Blob"}]})",
         "row: child 2: There is no class named \"Blob\""},
        {R"({"cls": "Quad", "colour": 1})", "a Quad has no property \"colour\""},
        {R"({"cls": "Quad", "color": "red"})", "\"color\" must be a colour"},
        {R"({"at": [1]})", "\"at\" must be a list of 2 numbers"},
        {R"({"cls": "Quad", "children": [{}]})", "cannot have children"},
        {R"({"cls": "Group", "arrange": "heap"})", R"("arrange" must be one of "free" "horizontal")"},
        {R"({"style": "nope"})", "there is no style \"nope\""},
        {R"({"style": "circle"})", "rests on itself"},
        {R"({"style": "doll"})", "nested too deep"},
        {R"({"customParams": {"source": "other"}})", "Unsupported method!"},
        {R"({"tweenData": {"time": 1, "delta": {"mood": 1}}})", "cannot move \"mood\""},
    };
    Quad* ok = nullptr;
    Binder binder;
    binder.need("ok", ok);
    for (const auto& [children, message] : MISTAKES) {
        const auto load = [&, children = children] { build(children, binder); };
        EXPECT_THAT(load, testing::ThrowsMessage<LoadError>(HasSubstr(message)));
    }
}

TEST_F(LayoutDocument, a_trigger_plays_its_own_tweens_and_stopping_puts_things_back) {
    const auto root = build(R"({"name": "row", "children": [
        {"cls": "Quad", "name": "a", "tweenData": [{"triggerName": "onClose", "time": 1, "delta": {"x": 100}},
                                                   {"triggerName": "onOpen", "time": 1, "from": {"alpha": 0}},
                                                   {"triggerName": "onClose", "properties": {"y": 9}}]},
        {"cls": "Quad", "name": "b", "tweenData": {"time": 1, "fromDelta": {"y": 40}}}]})");
    const DisplayObject &a = *root->find("a"), &b = *root->find("b");

    root->playTweens("onClose");
    ground.wait(0.5);
    EXPECT_NEAR(a.x(), 50, 0.01);
    EXPECT_EQ(a.y() + b.y(), 0);
    EXPECT_EQ(a.alpha(), 1);

    root->playTweens("onClose");
    root->playTweens("", {"row.b"});
    ground.wait(0.25);
    EXPECT_NEAR(a.x(), 25, 0.01);
    EXPECT_NEAR(b.y(), 30, 0.01);

    root->stopTweens();
    ground.wait(1);
    EXPECT_EQ(a.position() + b.position(), Point{});
}

}  // namespace
