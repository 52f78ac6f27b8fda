#include "runtime/display/Quad.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "support/Ground.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/armatures/SkelrigElement.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace {

using namespace game;
using testing::ElementsAre;
namespace fs = std::filesystem;

// Uses a package of its own, so that files can be removed and restored.
struct ArmatureService : testing::Test {
    // The members are built before this runs, so the ground already knows the folder when the
    // files are copied into it. The copy and the language come before the bootstrap config is
    // initialised.
    void SetUp() override {
        fs::copy(rt::folderNearProgram("package"), package.path(), fs::copy_options::recursive);
        Singleton::gameConfig().language = "en-US";
        Singleton::bootstrapConfig().init();
        probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [this](const rt::Value& event) {
            reports.push_back(event["event"].toString() + " " + event["character_name"].toString());
        });
    }
    static SkeletonAnimationManager& skeletons() { return Singleton::skeletonAnimationManager(); }
    // Loading alone is not enough for createArmature; the second call turns what was loaded into
    // skeletons that can be built.
    static void load() {
        Singleton::assetManager().loadQueueAtOnce();
        skeletons().processLoadedSkeletons();
    }
    // Gives the name the armature was really built under, which differs from the requested one
    // when another character stands in, and "nothing" when no armature came back.
    static std::string builtAs(std::string_view name) {
        const auto armature = skeletons().createArmature(name);
        return armature ? armature->armatureName().text() : "nothing";
    }
    fs::path file(const char* path) { return fs::path(package.path()) / path; }

    // Must be declared before the ground, whose initialiser asks for this path.
    test::TempFolder package;
    test::Ground ground{{.packageFolder = package.path()}};
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    std::vector<std::string> reports;
};

TEST_F(ArmatureService, every_packed_rig_can_be_queued_and_built_with_all_its_pictures) {
    const rt::Value sheets = BootstrapConfig::getConfig(ConfigsNames::CHARACTER_SHEET_MAP);
    ASSERT_GT(sheets.size(), 30u);
    for (const auto& [file, sheet] : sheets.members()) {
        // Two sheets are filed under another name than their skeleton; for the rest the names
        // agree.
        const std::string name = file == "all_glasses" ? "_all_glasses"
                                 : file == "ostrich"   ? "bossOstrich"
                                                       : file;
        skeletons().queueSkeletons({rt::Name::of(name)});
        load();
        ASSERT_EQ(builtAs(name), name);
        // Rigs ending in "_front" have no visible extent, with one exception, so empty bounds are
        // expected there and count as an error elsewhere.
        const bool isBlank = name.ends_with("_front") && name != "krzd_and_pimble_front";
        EXPECT_EQ(skeletons().createArmature(name)->localBounds().empty(), isBlank) << name;
    }
    EXPECT_THAT(ground.complaints(), testing::IsEmpty());
}

TEST_F(ArmatureService, nothing_is_built_for_a_name_that_is_unknown_unqueued_or_not_processed) {
    skeletons().queueSkeletons({"solomir", "bibbo"});
    // Queued but not yet loaded or processed, so there is nothing to build.
    EXPECT_EQ(builtAs("bibbo"), "nothing");
    load();
    EXPECT_EQ(builtAs("bibbo"), "bibbo");
    EXPECT_EQ(builtAs("solomir"), "nothing");
    EXPECT_EQ(builtAs("rasko"), "nothing");
}

TEST_F(ArmatureService, orlo_plays_a_missing_character_until_its_files_arrive) {
    fs::rename(file("animations/rasko.zobj"), file("away"));
    // Queuing the missing character twice must still leave a single DLC_CHARACTER_MISSING report
    // in the list below.
    for (int round = 0; round < 2; ++round) {
        skeletons().unloadAllArmatures();
        skeletons().queueSkeletons({"orlo", "rasko"});
    }
    load();
    // Orlo is unloaded under its own name while it stands in for rasko, and must remain available
    // for that.
    skeletons().unloadArmature("orlo");
    EXPECT_EQ(builtAs("rasko"), "orlo");

    fs::rename(file("away"), file("animations/rasko.zobj"));
    skeletons().queueAndUnloadSkeletons({"rasko"});
    load();
    EXPECT_EQ(builtAs("rasko"), "rasko");
    EXPECT_THAT(reports, ElementsAre("DLC_CHARACTER_MISSING rasko", "DLC_CHARACTER_FOUND rasko"));
}

TEST_F(ArmatureService, a_damaged_skeleton_is_named_and_its_stand_in_keeps_play_going) {
    // The old file has to go first, because fs::copy fails on an existing target by default. The
    // new content is other data under the skeleton's file name.
    fs::remove(file("animations/rasko.zobj"));
    fs::copy(file("JSONData/Layouts.data"), file("animations/rasko.zobj"));
    skeletons().queueSkeletons({"rasko"});
    load();
    EXPECT_TRUE(ground.complainedOf("animations/rasko.zobj"));

    const auto standIn = skeletons().createArmatureOrStandIn("rasko");
    standIn->gotoAndPlay("exit");
    ground.wait(0.5);
    EXPECT_FALSE(standIn->isPlaying());
}

TEST_F(ArmatureService, a_shared_sheet_goes_with_its_last_character_and_comes_back_with_the_next) {
    const auto sheetLoaded = [] { return Singleton::assetManager().isAtlasLoaded("rig_bibbo"); };
    skeletons().queueSkeletons({"bibbo", "bibbo_dance"});
    load();
    skeletons().unloadArmature("bibbo");
    // Bibbo is gone, but bibbo_dance still uses the same sheet, so KeepWhileUsed leaves it loaded.
    skeletons().unloadAssets("bibbo", SkeletonAnimationManager::SheetTest::KeepWhileUsed);
    EXPECT_TRUE(sheetLoaded());
    skeletons().unloadAllArmatures();
    EXPECT_FALSE(sheetLoaded());

    skeletons().queueSkeletons({"bibbo"});
    load();
    EXPECT_EQ(builtAs("bibbo"), "bibbo");
    EXPECT_THAT(ground.complaints(), testing::IsEmpty());
}

TEST_F(ArmatureService, skipping_frames_loses_no_time) {
    Singleton::devicePerformanceCapabilities().DB_FRAME_SKIP = true;
    const auto armature = skeletons().createArmatureOrStandIn("nobody");
    armature->gotoAndPlay("anything", {.duration = 1});
    // The animation lasts 1 second: still running at 0.9, over at 1.05. If the time of skipped
    // frames were dropped, it would still be playing at the second check.
    ground.wait(0.9);
    EXPECT_TRUE(armature->isPlaying());
    ground.wait(0.15);
    EXPECT_FALSE(armature->isPlaying());
}

TEST_F(ArmatureService, elements_load_their_own_armatures_side_by_side_and_play_what_was_asked_meanwhile) {
    auto& orlo = ground.stage().add<SkelrigElement>("orlo", rt::make<rt::Quad>(), SkelrigElement::Load::Yes);
    auto& vessa = ground.stage().add<SkelrigElement>("vessa", nullptr, SkelrigElement::Load::Yes);
    int completed = 0;
    probe->on(orlo, rt::COMPLETE, [&] { ++completed; });
    // Asked for before the armature has arrived, so the request has to be kept; the single
    // completion below shows that it was played later.
    orlo.seekAndPlay("happy");
    EXPECT_EQ(orlo.getTimeScale(), -1);

    ground.wait(2);
    EXPECT_TRUE(orlo.display() && vessa.display());
    // The armature has taken the place of the quad instead of joining it.
    EXPECT_EQ(orlo.numChildren(), 1);
    EXPECT_EQ(completed, 1);
}

TEST_F(ArmatureService, an_element_tries_five_times_a_second_apart) {
    auto& patient = ground.stage().add<SkelrigElement>("orlo");
    auto& tooEarly = ground.stage().add<SkelrigElement>("vessa");
    // Tries fall at about 0, 1, 2, 3 and 4 seconds. Files loaded at 2.5 are therefore not noticed
    // at 2.9 but are at 3.1, after the fourth try.
    ground.wait(2.5);
    skeletons().queueSkeletons({"orlo"});
    Singleton::assetManager().loadQueueAtOnce();
    ground.wait(0.4);
    EXPECT_FALSE(patient.display());
    ground.wait(0.2);
    EXPECT_TRUE(patient.display());

    // This brings the clock to 4.5 seconds, past the fifth try, so vessa stays without a display
    // however long the wait.
    ground.wait(1.4);
    skeletons().queueSkeletons({"vessa"});
    load();
    ground.wait(5);
    EXPECT_FALSE(tooEarly.display());
}

}  // namespace
