#include "runtime/rig/Armature.h"

#include "data/formats/Json.h"
#include "runtime/display/Image.h"
#include "runtime/rig/WorldClock.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

namespace {

using namespace rt;
using testing::ElementsAre;

// A hand, drawn behind its arm; an open eye, and a closed one that is hidden at first.
constexpr const char* PUPPET = R"({"name": "puppet", "scale": 2, "x": 100, "bones": [
    {"name": "hand", "parent": 1, "x": 10, "texture": "part", "left": 10},
    {"name": "arm", "texture": "part"},
    {"name": "open", "family": 0, "texture": "part"},
    {"name": "closed", "family": 0, "shown": false, "texture": "part"}],
  "poses": [
    {"duration": 1, "cues": [{"time": 0.5, "bone": 3}],
     "tracks": [{"bone": 1, "channel": 0, "keys": [[0, 0, 0, "linear"], [1, 1.5707963, 0, "linear"]]}]},
    {"duration": 1, "loops": true,
     "tracks": [{"bone": 1, "channel": 1, "keys": [[0.25, 0, 0, "linear"], [0.75, 10, 0, "linear"]]}]}],
  "states": [
    {"name": "raise", "duration": 1, "layers": [{"pose": 0}],
     "labels": [{"time": 0, "label": "start"}, {"time": 0.5, "label": "half"}, {"time": 1, "label": "end"}]},
    {"name": "rock", "duration": 1, "playTimes": 0, "layers": [{"pose": 1}], "labels": [{"time": 0, "label": "beat"}]},
    {"name": "both", "duration": 1, "layers": [{"pose": 0}, {"pose": 1}]},
    {"name": "rest", "duration": 2, "fadeIn": 1}]})";

struct Armatures : testing::Test {
    void SetUp() override {
        const auto data = std::make_shared<const ArmatureData>(readRecord<ArmatureData>(parseJson(PUPPET)));
        watch(make<Armature>(data, [](std::string_view) { return Texture::fromBitmap(Bitmap(4, 4)); }));
    }
    void watch(Ref<Armature> armature) {
        puppet = std::move(armature);
        probe->on(*puppet, COMPLETE, [this] { heard.emplace_back("complete"); });
        probe->on(*puppet, ANIMATION_FRAME_EVENT, [this](const Name& label) { heard.emplace_back(label); });
    }
    void play(double seconds) {
        for (long step = std::lround(seconds / 0.05); step > 0; --step) puppet->advance(0.05);
    }
    Point hand() { return puppet->getBone("hand")->display()->localTo(*puppet); }

    test::Ground ground;
    Ref<test::Probe> probe = make<test::Probe>();
    Ref<Armature> puppet;
    std::vector<std::string> heard;
};

TEST_F(Armatures, a_bone_follows_its_parent_and_poses_add_up) {
    puppet->gotoAndStop("raise", 1);
    EXPECT_NEAR(hand().x, 100, 0.01);
    EXPECT_NEAR(hand().y, 20, 0.01);

    puppet->gotoAndStop("both", 1);  // the loop is halfway from its last key to its first
    EXPECT_NEAR(hand().x, 110, 0.01);
    EXPECT_NEAR(hand().y, 20, 0.01);
}

TEST_F(Armatures, one_bone_of_a_family_shows_until_the_state_changes) {
    const auto eyes = [this] {
        return std::pair(puppet->getBone("open")->display()->visible(),
                         puppet->getBone("closed")->display()->visible());
    };
    puppet->gotoAndPlay("raise");
    EXPECT_EQ(eyes(), std::pair(true, false));
    play(0.6);
    EXPECT_EQ(eyes(), std::pair(false, true));
    puppet->gotoAndPlay("rest");
    EXPECT_EQ(eyes(), std::pair(true, false));
}

TEST_F(Armatures, a_state_fades_in_from_what_was_on_screen) {
    puppet->gotoAndStop("raise", 1);
    puppet->gotoAndPlay("rest");
    EXPECT_NEAR(hand().y, 20, 0.01);
    play(0.5);
    EXPECT_THAT(hand().y, testing::AllOf(testing::Gt(1), testing::Lt(19)));
    play(0.55);
    EXPECT_NEAR(hand().y, 0, 0.01);
}

TEST_F(Armatures, each_play_passes_its_labels_and_only_the_last_completes) {
    puppet->gotoAndPlay("raise", {.duration = 0.5, .playTimes = 2});
    puppet->setTimeScale(0.5);
    play(1.9);
    EXPECT_THAT(heard, ElementsAre("start", "half", "end", "start", "half"));
    play(5);
    EXPECT_THAT(heard, ElementsAre("start", "half", "end", "start", "half", "end", "complete"));
}

TEST_F(Armatures, a_loop_never_completes_and_a_long_frame_loses_no_label) {
    puppet->gotoAndPlay("rock");
    puppet->advance(2.5);
    EXPECT_THAT(heard, ElementsAre("beat", "beat", "beat"));
}

TEST_F(Armatures, a_state_that_a_label_cuts_short_does_not_complete) {
    probe->on(*puppet, ANIMATION_FRAME_EVENT, [this] { puppet->gotoAndPlay("rest"); });
    puppet->gotoAndPlay("raise");
    puppet->advance(1);
    EXPECT_THAT(heard, ElementsAre("start"));
}

TEST_F(Armatures, a_stand_in_completes_every_state_and_passes_its_labels) {
    watch(Armature::standIn({{"attack", "screen-shake"}}));
    for (const Name state : {Name("attack"), Name("anything")}) {
        puppet->gotoAndPlay(state);
        play(1);
    }
    EXPECT_THAT(heard, ElementsAre("screen-shake", "complete", "complete"));
}

TEST_F(Armatures, a_listener_may_drop_the_armature_while_the_clock_advances_it) {
    WorldClock clock;
    clock.add(*puppet);
    clock.add(*puppet);
    probe->on(*puppet, COMPLETE, [this] { puppet = nullptr; });
    puppet->gotoAndPlay("rest");
    clock.advance(1);
    EXPECT_TRUE(puppet);
    clock.advance(1);
    clock.advance(1);
    EXPECT_THAT(heard, ElementsAre("complete"));
}

TEST(Skeletons, one_that_could_not_be_played_is_refused_when_it_is_read) {
    for (const char* damaged : {
             R"({"bones": [{"parent": 1}, {"parent": 0}]})",
             R"({"bones": [{"parent": 7}]})",
             R"({"bones": [{}], "poses": [{"duration": 1, "tracks": [{"keys": []}]}]})",
             R"({"bones": [{}], "poses": [{"duration": 1, "tracks": [{"keys": [[0, 0, 0, "wobbly"]]}]}]})",
             R"({"bones": [{}], "poses": [{"duration": 1, "cues": [{"bone": 0}]}]})",
             R"({"states": [{"duration": 0}]})",
             R"({"states": [{"duration": 1, "layers": [{"pose": 0}]}]})",
         })
        EXPECT_THROW(readRecord<ArmatureData>(parseJson(damaged)), LoadError) << damaged;
}

}  // namespace
