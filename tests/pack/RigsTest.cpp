/*
 * Packs a small rig from source texts, then either draws the packed figure and compares pixels or
 * reads the mistakes that packing reports. The sources wait in a map that a test may change before
 * it calls pack(), which writes them to a temporary content folder. pictureOf() reads the
 * resulting package, so it needs a successful pack() first.
 */
#include "Packer.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "support/Ground.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

struct PackingRigs : testing::Test {
    // Fills only the map and writes nothing to disk, so a test can still edit the texts. Calling
    // it again restores all four.
    void SetUp() override {
        files["rigs.json"] = R"({"orlo": {"figures": ["cup"], "states": ["pour"], "scale": 2}})";
        // The base fills the lower half and the juice the upper left quarter, with the right half
        // above the base left empty. The juice takes its colour from outside through currentColor,
        // which the state's tint sets to green.
        files["figures/cup.svg"] =
            R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40" data-ground="40">
<g id="cup-base" data-pivot="20,40"><rect y="20" width="40" height="20" fill="#00f"/></g>
<g id="cup-juice" data-parent="cup-base" data-pivot="20,20" color="red"><rect width="20" height="20" fill="currentColor"/></g>
</svg>)";
        // The pose shared by everybody moves the juice by 5, while the cup's own tuning moves it
        // by 20. The distance seen in the picture tells which of them was used.
        files["poses/cups.json"] = R"({"sets": {"everybody": {"slide": {"time": 1, "bones": {
"juice": {"o": [[0, 0, 0], [1, 5, 0, "linear"]]}}}}},
"cast": {"cup": {"tune": {"slide": {"bones": {"juice": {"o": [[0, 0, 0], [1, 20, 0]]}}}}}}})";
        files["states/pour.json"] = R"({
"pour": {"time": 1, "play": ["slide"], "tint": "#00ff00"}})";
    }
    std::set<std::string> pack() {
        for (const auto& [path, text] : files) pack::replaceFile(options.content / "rigs" / path, text);
        return pack::packContent(options).mistakes;
    }
    // The queue is loaded completely before the armature is created, since the armature is built
    // from what the package holds.
    rt::Bitmap pictureOf(rt::Name state) const {
        test::Ground ground({.packageFolder = options.package});
        game::Singleton::assetManager().enqueue("animations/orlo.zobj");
        game::Singleton::assetManager().enqueue("spritesheets");
        game::Singleton::assetManager().loadQueueAtOnce();

        const auto cup =
            game::Singleton::skeletonAnimationManager().createMapArmature("orlo", "rig_cup", "orlo");
        ground.stage().addChild(cup).setPosition(100, 100);
        cup->gotoAndStop(state, 1);
        return ground.picture();
    }

    std::map<std::string, std::string> files;
    test::TempFolder folder;
    // The paths are made from folder, so folder has to stay declared above this member.
    pack::PackOptions options{folder / "content", folder / "package", folder / "cache"};
};

// The feet, at 20,40 in the drawing, stand at 100,100 and the scale is 2. Pixel 62,98 is therefore
// drawing point 1,39 in the blue base, and 138,22 is 39,1, which the juice covers only after
// moving 20. Pixel 90,40 is 15,10: juice at rest or moved by 5 would cover it, so it must equal
// the empty background.
TEST_F(PackingRigs, a_figure_is_shown_on_its_feet_in_its_own_pose_and_the_states_colour) {
    ASSERT_THAT(pack(), testing::IsEmpty());
    const rt::Bitmap picture = pictureOf("pour");
    EXPECT_EQ(picture.at(62, 98), (rt::Pixel{0, 0, 255, 255}));
    EXPECT_EQ(picture.at(138, 22), (rt::Pixel{0, 255, 0, 255}));
    EXPECT_EQ(picture.at(90, 40), picture.at(300, 300));
}

TEST_F(PackingRigs, a_figure_may_wear_a_drawing) {
    pack::replaceFile(
        options.content / "art/bar/label.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><rect width="8" height="8" fill="#ff0"/></svg>)");
    const std::string end = "fill=\"#00f\"/>";
    // The image goes right behind the base's rectangle in the same group, so it is painted over
    // its left half. At 62,98 the label's yellow shows, and at 138,98 the base stays blue.
    files["figures/cup.svg"].insert(files["figures/cup.svg"].find(end) + end.size(),
                                    R"(<image href="label.svg" y="20" width="20" height="20"/>)");
    ASSERT_THAT(pack(), testing::IsEmpty());
    const rt::Bitmap picture = pictureOf("pour");
    EXPECT_EQ(picture.at(62, 98), (rt::Pixel{255, 255, 0, 255}));
    EXPECT_EQ(picture.at(138, 98), (rt::Pixel{0, 0, 255, 255}));
}

// The line numbers in the messages count the line breaks inside the raw strings of SetUp, so
// reflowing those strings changes what is expected here.
TEST_F(PackingRigs, a_mistake_is_named_with_its_file_and_line) {
    struct Case {
        const char *file, *right, *wrong, *message;
    };
    const Case cases[] = {
        {"rigs.json", "[\"cup\"]", "[\"mug\"]", "rigs.json:1: \"mug\" is no file of rigs/figures"},
        {"figures/cup.svg", "data-pivot=\"20,20\"", "", "cup.svg:3: the group needs its joint"},
        {"figures/cup.svg", "parent=\"cup-base\"", "parent=\"cup-foot\"",
         "cup.svg:3: \"cup-foot\" must be the id"},
        {"figures/cup.svg", "parent=\"cup-base\"", "parent=\"cup-juice\"", "a bone hangs on itself"},
        {"poses/cups.json", "linear", "wobbly", "cups.json:2: \"wobbly\" is no ease"},
        {"states/pour.json", "slide", "skip", "pour.json:2: \"skip\" is no pose that cup knows"},
    };
    for (const auto& [file, right, wrong, message] : cases) {
        // Undoes the previous case, so that each pack() meets exactly one altered text.
        SetUp();
        // The text to be replaced has to occur in the file: otherwise find gives npos and replace
        // throws.
        files[file].replace(files[file].find(right), std::string_view(right).size(), wrong);
        EXPECT_THAT(pack(), testing::Contains(HasSubstr(message)));
    }
}

}  // namespace
