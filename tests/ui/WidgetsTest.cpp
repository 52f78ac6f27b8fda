#include "data/formats/Json.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "runtime/touch/Input.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"
#include "services/texts/FontsManager.h"
#include "support/Services.h"
#include "ui/BendableTextField.h"
#include "ui/DigitalNumberElement.h"
#include "ui/DisplayUtils.h"
#include "ui/FLTextField.h"
#include "ui/ImageButton.h"
#include "ui/PartButton.h"
#include "ui/ProgressBar.h"
#include "ui/UIBuilder.h"
#include "ui/popups/GenericPopup.h"
#include "ui/screens/LayoutUtils.h"

#include <pugixml.hpp>

namespace {

using namespace game;
using rt::make;
using rt::Point;

class Widgets : public testing::Test {
protected:
    ContainerButton& showButton() {
        auto& button = ground.stage().add<ContainerButton>();
        button.add<rt::Quad>(100, 100);
        probe->tap(&button, [this] { ++clicks; });
        return button;
    }

    static Layout readLayout(const std::string& nodes) {
        pugi::xml_document document;
        document.load_string((R"(<Layout width="1024" height="1024.5">)" + nodes + "</Layout>").c_str());
        return Layout::read(document.document_element());
    }

    test::Services ground;
    rt::Input& finger = ground.runtime().input();
    rt::Ref<test::Probe> probe = make<test::Probe>();
    int clicks = 0;
};

TEST_F(Widgets, a_thing_keeps_its_place_and_size_on_its_way_to_the_stage) {
    for (const float pivot : {0.f, 0.5f}) {
        auto& row = ground.stage().add<rt::Container>();
        row.setPosition(40, 60);
        row.setScale(0.5f);
        auto& thing = row.add<rt::Quad>(100, 20);
        thing.alignPivot(pivot, pivot);
        const rt::Rect before = thing.globalBounds();
        DisplayUtils::addToStage(thing);
        EXPECT_EQ(thing.parent(), &ground.stage());
        EXPECT_EQ(thing.globalBounds(), before) << pivot;
    }
}

TEST_F(Widgets, a_button_clicks_when_the_finger_is_lifted_nearby) {
    const std::pair<std::vector<float>, int> SLIDES[] = {{{50}, 1}, {{140}, 1}, {{160}, 0}, {{160, 90}, 1}};
    ContainerButton& button = showButton();
    for (const auto& [way, expected] : SLIDES) {
        clicks = 0;
        finger.press({50, 50});
        ground.wait(0.1);
        EXPECT_FLOAT_EQ(button.contentsScale(), 0.9f);
        for (const float x : way) finger.move({x, 50});
        finger.release({way.back(), 50});
        EXPECT_EQ(clicks, expected) << way.front();
    }
}

TEST_F(Widgets, a_button_ignores_a_press_while_it_is_disabled_or_the_screen_scrolls) {
    ContainerButton& button = showButton();
    button.setEnabled(false);
    ground.tap(Point{50, 50});
    button.setEnabled(true);

    finger.press({50, 50});
    bus().send(NotificationType::START_SCROLLING_SCREEN);
    finger.release({50, 50});
    EXPECT_EQ(clicks, 0);

    bus().send(NotificationType::END_SCROLLING_SCREEN);
    ground.tap(Point{50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, a_deliberate_button_takes_no_tap_that_was_meant_for_what_lay_there_before) {
    ContainerButton& button = showButton();
    auto& cover = ground.stage().add<rt::Quad>(100, 100);
    button.setDeliberate();
    const std::pair<const char*, rt::Action> CHANGES[] = {{"uncovered", [&] { cover.removeFromParent(); }},
                                                          {"moved", [&] { button.setX(40); }},
                                                          {"shown", [&] { button.setVisible(true); }}};
    for (const auto& [change, happen] : CHANGES) {
        ground.wait(1);
        happen();
        for (const auto& [later, expected] : {std::pair{0.2, 0}, {0.5, 1}}) {
            ground.wait(later);
            ground.tap(Point{60, 50});
            EXPECT_EQ(std::exchange(clicks, 0), expected) << change << " " << later;
        }
        button.setVisible(change != std::string_view("moved"));
    }
}

TEST_F(Widgets, a_deliberate_button_waits_longest_for_the_finger_that_uncovered_it) {
    ContainerButton& button = showButton();
    button.setDeliberate();
    for (const auto& [firstTap, clicksSoonAfter] : {std::pair{Point{60, 50}, 0}, {Point{200, 200}, 1}}) {
        auto& cover = ground.stage().add<rt::Quad>(300, 300);
        probe->on(cover, rt::TAPPED, [&] { cover.removeFromParent(); });
        ground.wait(1);
        ground.tap(firstTap);
        for (const auto& [later, expected] : {std::pair{0.5, clicksSoonAfter}, {0.4, 1}}) {
            ground.wait(later);
            ground.tap(Point{60, 50});
            EXPECT_EQ(std::exchange(clicks, 0), expected) << firstTap.x << " " << later;
        }
    }
}

TEST_F(Widgets, a_deliberate_button_that_comes_in_is_small_until_it_can_be_pressed) {
    ContainerButton& button = showButton();
    button.setDeliberate();
    ground.wait(0.2);
    EXPECT_FALSE(button.isReady());
    EXPECT_EQ(button.contentsScale(), 1) << "it was already there";
    for (const float x : {300, 200, 100}) {
        button.setX(x);
        ground.wait(0.1);
    }
    EXPECT_FALSE(button.isReady());
    EXPECT_LT(button.contentsScale(), 0.9f);
    ground.wait(0.5);
    EXPECT_TRUE(button.isReady());
    EXPECT_EQ(button.contentsScale(), 1);
}

TEST_F(Widgets, a_click_is_reported_with_its_popup_when_tracking_is_on) {
    Singleton::bootstrapConfig().store("FeaturesConfig", rt::parseJson(R"({"buttonsTracking": true})"));
    std::vector<std::string> reports;
    probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& event) {
        reports.push_back(event["popup_cd"].toString() + " " + event["click_cd"].toString());
    });
    make<GenericPopup>("", "")->displayPopUp();
    ground.wait(0.5);
    ground.tap("okButton");
    EXPECT_THAT(reports, testing::ElementsAre("ZadozaGenericPopup ", "GenericPopup _okButton"));
}

TEST_F(Widgets, a_pad_runs_hold_click_and_release_in_that_order) {
    std::string heard;
    auto& pad = ground.stage().add<PartButton>(100, 100, "pad", [&] { heard += "click "; });
    pad.hold = [&] { heard += "hold "; };
    pad.release = [&] { heard += "release"; };
    ground.tap(Point{50, 50});
    EXPECT_EQ(heard, "hold click release");
}

TEST_F(Widgets, an_image_button_keeps_one_image_over_the_middle_of_its_face) {
    const auto picture = [](int side) { return rt::Texture::fromBitmap(rt::Bitmap(side, side)); };
    const auto button = make<ImageButton>(TextureButton::Faces{picture(100)});
    button->setImageOffset({5, 0});
    button->setImage(make<rt::Image>(picture(10)));
    const rt::Weak<rt::Image> first = button->image();
    button->setImage(make<rt::Image>(picture(20)));
    button->setImageScale(2, 1);
    EXPECT_FALSE(first);
    EXPECT_EQ(button->image()->bounds(), (rt::Rect{35, 40, 40, 20}));
}

TEST_F(Widgets, a_text_field_is_tall_enough_and_takes_its_look_from_a_device_fonts_name) {
    EXPECT_EQ(make<FLTextField>(100, 20, "", rt::TextFormat{.size = 20})->height(), 26);
    EXPECT_EQ(make<FLTextField>(100, 30, "", rt::TextFormat{.size = 20})->height(), 30);

    Singleton::gameConfig().language = "ja-JP";
    const auto field = make<FLTextField>();
    for (int time = 0; time < 2; ++time) field->setFontName("contemp_Colorff8000_Strokeoops");
    EXPECT_EQ(field->format().font, "_sans");
    EXPECT_EQ(field->format().color, 0xff8000u);
    EXPECT_THAT(field->format().outlines, testing::ElementsAre(testing::Field(&rt::TextOutline::color, 0u)));
    EXPECT_TRUE(field->format().bold);
}

TEST_F(Widgets, a_bent_text_arches_or_sags_between_its_ends) {
    const auto text = make<BendableTextField>("ОООООООООоООООООООО");
    ASSERT_EQ(text->numChildren(), 19);
    for (const float bend : {1.f, -1.f}) {
        text->setBendFactor(bend);
        EXPECT_NEAR(text->childAt(0).rotation(), -bend * rt::PI / 4, 0.06);
        EXPECT_NEAR(text->childAt(9).y(), -bend * text->pivotX() * (std::sqrt(2.f) - 1), 0.1);
        EXPECT_NEAR(text->childAt(9).y(), text->pivotY(), 0.1);
    }
}

TEST_F(Widgets, a_layout_may_hold_a_labelled_image_button_and_bent_text) {
    Singleton::assetLoader().loadSceneAtOnce("perm");
    Singleton::bootstrapConfig().storeLayout("sign", rt::parseJson(R"({"layout": {"children": [
        {"cls": "ImageButton", "name": "go", "texture": "firework_grey10", "downState": "firework_grey11", "label": "Go"},
        {"cls": "BendableTextField", "name": "arch", "text": "Hello", "bendFactor": 0.5, "y": 300}]}})"));
    ground.stage().addChild(UIBuilder::load("sign"));
    auto& button = dynamic_cast<ImageButton&>(*ground.find("go"));
    ground.runtime().input().press(button.globalBounds().center());
    ground.picture();
    EXPECT_EQ(dynamic_cast<rt::Image&>(button.childAt(0)).texture().name(), rt::Name("firework_grey11"));
    EXPECT_EQ(ground.textOf("go"), "Go");
    EXPECT_GT(ground.find("arch")->width(), 0);
}

TEST_F(Widgets, a_digit_ignores_what_is_no_digit) {
    auto& digit = ground.stage().add<DigitalNumberElement>(7);
    digit.setNumber(12);
    EXPECT_TRUE(ground.shows("number7"));
    EXPECT_FALSE(ground.shows("number0"));
}

TEST_F(Widgets, an_element_without_its_layout_is_reported_and_shows_nothing) {
    auto& bar = ground.stage().add<ProgressBar>("no_such_bar");
    bar.setPercentProgress(50);
    EXPECT_TRUE(ground.complainedOf("no_such_bar"));
    EXPECT_FALSE(ground.shows("bar"));
}

TEST_F(Widgets, a_progress_bar_stays_between_its_widths) {
    Singleton::bootstrapConfig().storeLayout("bar", rt::parseJson(R"({"layout": {"children": [
        {"cls": "Quad", "name": "_background", "width": 200}, {"cls": "Quad", "name": "_bar", "width": 20},
        {"cls": "Quad", "name": "_barEffect"}, {"cls": "TextField", "name": "_progressText"}]}})"));
    auto& bar = ground.stage().add<ProgressBar>("bar", 10);
    probe->on(bar, rt::CHANGE, [this] { ++clicks; });
    for (const auto& [percent, width] : {std::pair{5, 20}, {150, 200}, {45, 90}, {45, 90}}) {
        bar.setPercentProgress(percent);
        EXPECT_FLOAT_EQ(bar.find("_bar")->width(), float(width));
    }
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(ground.textOf("progressText"), "45/10");
    ground.wait(1.2);
    EXPECT_FLOAT_EQ(bar.find("_barEffect")->width(), 90);
}

TEST_F(Widgets, the_name_of_a_node_gives_its_kind_data_and_anchors) {
    struct Case {
        const char *written, *name, *data;
        SubObject::Type type;
        std::vector<std::string> anchor;
    };
    const Case CASES[] = {
        {"BT:onInvite:icon:anchor_Bottom^10_Left^10",
         "icon",
         "onInvite",
         SubObject::BUTTON,
         {"Bottom^10", "Left^10"}},
        {"table:anchor_Bottom", "table", "", SubObject::IMAGE, {"Bottom"}},
        {"TX:moves:30", "moves", "30", SubObject::TEXT, {}},
        {"TX:moves:anchor_Top", "moves", "", SubObject::TEXT, {"Top"}},
        {"CL:Scoreboard", "Scoreboard", "", SubObject::CLASS, {}},
        {"anchor_Top", "anchor_Top", "", SubObject::IMAGE, {"Top"}},
        {"shutter_landscape", "shutter", "", SubObject::IMAGE, {}},
        {"JB:alone", "", "alone", SubObject::QZ_BUTTON, {}},
    };
    for (const Case& expected : CASES) {
        const SubObject node =
            readLayout(std::string("<N name=\"") + expected.written + "\"/>").children.at(0);
        EXPECT_EQ(std::tie(node.name, node.data, node.type, node.anchor),
                  std::tie(expected.name, expected.data, expected.type, expected.anchor));
    }
}

TEST_F(Widgets, a_layout_covers_the_stage_and_anchors_hold_at_any_size) {
    Layout layout = readLayout(R"(<N name="logo" x="0.5" y="0.25" width="377" height="308"/>
        <N name="gear:anchor_Right^10_Bottom_Nowhere" x="0" y="0" width="100" height="50"/>)");
    layout.scaleLayout(640, 1136);
    layout.centerLayout();
    const auto place = [&](const char* node) {
        return LayoutUtils::initAssetWith(node, layout, ground.stage(), make<rt::Quad>(10, 10));
    };
    EXPECT_EQ(layout.width, 1136);
    const rt::Rect logo = place("logo")->bounds(), gear = place("gear")->bounds();
    EXPECT_NEAR(logo.center().x, 320, 1);
    EXPECT_NEAR(logo.width, 418, 0.01);
    EXPECT_NEAR(gear.right(), 630, 1);
    EXPECT_NEAR(gear.bottom(), 1136, 1);
    EXPECT_EQ(place("absent"), nullptr);
}

TEST_F(Widgets, what_is_placed_at_a_node_is_turned_anchored_and_disposed_of_by_it) {
    const Layout layout = readLayout(R"(<S name="TX:moves:30" x="0.5" y="0.25" width="200" height="60"/>
        <S name="BT:null:gear:anchor_HCenter^125_Top^x" width="80" height="80"/>)");
    const auto layer = make<rt::Container>();
    const auto* button = LayoutUtils::initButton("gear", layout, *layer);
    const auto* moves = LayoutUtils::initTextField("moves", layout, *layer, {"25", "", 30});
    EXPECT_EQ(LayoutUtils::initImage("stranger", layout, *layer), nullptr);
    EXPECT_EQ(button->position(), (Point{LayoutUtils::stageWidth() / 2 - 125, 40}));
    EXPECT_NEAR((moves->bounds().center() - Point{512, 256}).length(), 0, 0.01);
    EXPECT_NEAR(moves->rotation(), rt::PI / 6, 1e-5);

    layer->add<rt::Quad>();
    LayoutUtils::disposeLayout(*layer, layout);
    EXPECT_EQ(layer->numChildren(), 1);
}

TEST_F(Widgets, a_row_is_spread_with_equal_gaps) {
    const auto row = make<rt::Container>();
    rt::DisplayObject* items[3];
    for (auto& item : items) item = &row->add<rt::Quad>(100, 10);
    LayoutUtils::hCenterDisplayObjects(items, 500);
    EXPECT_THAT((std::array{items[0]->x(), items[1]->x(), items[2]->x()}),
                testing::ElementsAre(100, 250, 400));
}

TEST_F(Widgets, rewards_stand_in_stairs) {
    const std::vector<Point> STAIRS[] = {{{300, 135}},
                                         {{200, 135}, {400, 135}},
                                         {{300, 180}, {200, 90}, {400, 90}},
                                         {{270, 180}, {470, 180}, {170, 90}, {370, 90}}};
    for (const std::vector<Point>& places : STAIRS) {
        const auto group = make<rt::Group>();
        const auto items = make<rt::Container>();
        group->setSize(600, 270);
        std::vector<rt::Quad*> rewards;
        while (rewards.size() < places.size()) rewards.push_back(&items->add<rt::Quad>(50, 50));
        LayoutUtils::stairLayoutRewards(*group, *items);
        for (std::size_t i = 0; i < places.size(); ++i) EXPECT_EQ(rewards[i]->position(), places[i]);
        EXPECT_EQ(rewards[0]->height(), places.size() < 3 ? 300 : 200);
    }
}

}  // namespace
