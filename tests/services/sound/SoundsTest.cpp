/*
 * Checks the game's sound by what really comes out: tests send bus messages or call Sounds
 * directly, then look at which recordings the sound system started, at what volume, and how loud
 * the mixed output is. The fixture's start() merges a test's definitions into the game's,
 * initialises Sounds, loads the permanent sounds and begins recording, so it must run before
 * anything is played. Later tests read tracks and effects straight from the asset manager, and one
 * searches source and content for sound ids that have no recording.
 */
#include "services/sound/Sounds.h"

#include "data/formats/Json.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/sound/SoundSystem.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Ground.h"
#include "ui/ContainerButton.h"

#include <filesystem>
#include <fstream>
#include <regex>

using namespace game;
using test::bus;
using namespace game::NotificationType;
using testing::ElementsAre;

namespace {

using Recording = std::vector<rt::StereoSample>;

// Takes the larger of the two channels at every sample, without sign; an empty recording gives 0.
float peakOf(const Recording& recording) {
    float peak = 0;
    for (const auto [left, right] : recording) peak = std::max({peak, std::abs(left), std::abs(right)});
    return peak;
}

// start() is a separate call and not part of the constructor, so that a test can pass definitions
// or fetch a service first.
struct Hearing : testing::Test {
    // Adds `definitions` to the game's own.
    void start(std::string_view definitions = "{}") {
        Singleton::bootstrapConfig().init();
        // Works on a copy of the stored configuration and puts it back before Sounds is
        // initialised, so the merged definitions are in place by then.
        rt::Value config = Singleton::bootstrapConfig().stored("SoundsConfig");
        const rt::Value further = rt::parseJson(definitions);
        // The path is a list, so an id stays one key whatever it contains. A definition under an
        // id that the game already has replaces the game's.
        for (const auto& [id, definition] : further.members()) config.set({"definitions", id}, definition);
        Singleton::bootstrapConfig().store("SoundsConfig", config);
        sounds().init();
        Singleton::assetLoader().loadSceneAtOnce("sounds-perm");
        ear->on(system(), rt::SoundSystem::STARTED, [this](const rt::StartedSound& sound) {
            started.push_back(sound.id);
            // Keeps the volume of the latest start only, and heard() does not reset it.
            lastVolume = sound.volume;
        });
        system().startRecording();
    }
    // The record becomes level 1 and the whole dictionary, replacing what an earlier call set.
    void enterLevel(const std::string& record) {
        BootstrapConfig::getLevelDictionary().setLevelDictionary("{\"1\": " + record + "}");
        bus().send(START_GAME_MUSIC);
    }
    Recording listen(double seconds) {
        // Throws away what was recorded so far, so that the result covers just the given seconds.
        system().takeRecording();
        ground.wait(seconds);
        return system().takeRecording();
    }
    // Empties the list as it returns it, so each call tells what has started since the call
    // before.
    std::vector<std::string> heard() { return std::exchange(started, {}); }

    static Sounds& sounds() { return Singleton::soundManager(); }
    static rt::SoundSystem& system() { return rt::runtime().get<rt::SoundSystem>(); }

    // Declared first, so it is built before the probe and destroyed after it.
    test::Ground ground;
    rt::Ref<test::Probe> ear = rt::make<test::Probe>();
    std::vector<std::string> started;
    float lastVolume = 0;
};

// ---- effects ----

TEST_F(Hearing, a_cascade_climbs_three_notes_three_times) {
    start();
    std::string notes;
    for (int step = 0; step <= 11; ++step) {
        bus().send(BLOCKS_MATCH, step);
        // The last character of a recording's id is its note. at() throws if the step started
        // nothing.
        notes += heard().at(0).back();
        ground.wait(0.7);
    }
    // Steps 0 and 1 both play note 1; steps 1 to 9 are the three climbs, and from step 10 on it
    // stays at note 1.
    EXPECT_EQ(notes, "112312312311");
}

TEST_F(Hearing, an_effect_that_is_playing_starts_again_only_when_it_may) {
    start();
    // A plain text and an object name the same effect, and a message without content names none.
    // Together they give one start, because the second request finds the effect already playing.
    bus().sendText("soundNotification", "hm_sfx_explode_bomb");
    bus().sendText("soundNotification", rt::Value::object({{"soundName", "hm_sfx_explode_bomb"}}));
    bus().sendText("soundNotification");
    EXPECT_EQ(heard().size(), 1u);
    ground.wait(0.1);
    bus().sendText("soundNotification", "hm_sfx_explode_bomb");
    EXPECT_EQ(heard().size(), 0u);
    // Same effect, still playing, but now allowed to interrupt itself, so it starts anew.
    bus().send(Sounds::SOUND_NOTIFICATION, {.soundName = "hm_sfx_explode_bomb", .soundInterruptable = true});
    EXPECT_EQ(heard().size(), 1u);
}

TEST_F(Hearing, a_delayed_effect_waits_and_calls_back_when_it_is_over) {
    start();
    int calls = 0;
    sounds().playSound(Sounds::SOUND_BUTTON_PRESS, {.delay = 1, .callback = [&] { ++calls; }});
    EXPECT_EQ(peakOf(listen(0.95)), 0);
    // This stretch runs from 0.95 to 1.1 seconds and so includes the start at 1. The callback has
    // to wait for the end of the effect, not its beginning.
    EXPECT_GT(peakOf(listen(0.15)), 0.1);
    EXPECT_EQ(calls, 0);
    ground.wait(1);
    // The same effect without a callback: the count must stay at 1, which shows that the earlier
    // callback is not kept for later plays.
    sounds().playSound(Sounds::SOUND_BUTTON_PRESS);
    ground.wait(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(Hearing, definitions_give_aliases_volumes_chances_and_variants) {
    start(R"({"quiet": {"alias": "hm_sfx_explode_ice", "volume": 0.25},
              "twice_removed": {"alias": "quiet"},
              "sometimes": {"frequency": 0.5, "randomSounds": ["hm_sfx_explode_ice", "hm_sfx_explode_x"]}})");
    sounds().playSound("quiet");
    // An alias is followed one step only. "twice_removed" leads to "quiet", which is no recording,
    // so nothing starts, although the call may interrupt.
    sounds().playSound("twice_removed", {.interruptable = true});
    EXPECT_THAT(heard(), ElementsAre("hm_sfx_explode_ice"));
    EXPECT_EQ(lastVolume, 0.25);

    // Half of the 400 requests play, shared between two variants, so about 100 each. The deviation
    // to expect is near 9, which makes 30 a wide margin for chance.
    for (int i = 0; i < 400; ++i) {
        sounds().playSound("sometimes", {.delay = 0.01, .interruptable = true});
        ground.wait(0.04);
    }
    EXPECT_NEAR(std::ranges::count(started, "hm_sfx_explode_ice"), 100, 30);
    EXPECT_NEAR(std::ranges::count(started, "hm_sfx_explode_x"), 100, 30);
}

TEST_F(Hearing, a_variant_that_is_delayed_plays_at_its_own_volume) {
    start(R"({"any": {"volume": 0.5, "randomSounds": ["hm_sfx_explode_ice"]},
              "hm_sfx_explode_ice": {"volume": 0.25, "frequency": 0}})");
    // Played at once, the variant takes the 0.5 of "any"; delayed, it takes its own 0.25. Its own
    // frequency of 0 stops it in neither case, or lastVolume would still hold the value from
    // before.
    for (const auto& [delay, volume] : {std::pair{0.0, 0.5}, {0.1, 0.25}}) {
        sounds().playSound("any", {.delay = delay});
        ground.wait(3);
        EXPECT_EQ(lastVolume, volume);
    }
}

TEST_F(Hearing, buttons_click_unless_they_have_a_sound_of_their_own) {
    start();
    auto& button = ground.stage().add<ContainerButton>();
    // Waits so that an earlier click is over, drops what was heard, and then reports whether this
    // one press started exactly one sound.
    const auto clicks = [&] {
        ground.wait(0.6);
        heard();
        button.bubble(rt::TRIGGERED);
        return heard().size() == 1;
    };
    EXPECT_TRUE(clicks());
    // Silences the next click only: the press after that sounds again.
    sounds().onVignetteTriggered();
    EXPECT_FALSE(clicks());
    EXPECT_TRUE(clicks());
    button.extraData = "heistDoor";
    EXPECT_FALSE(clicks());
}

TEST_F(Hearing, nothing_sounds_when_it_is_switched_off_or_games_run_in_batches) {
    start();
    sounds().toggleSound();
    bus().send(SWAP);
    sounds().toggleSound();
    // Sound is on again here, so from now on the silence comes from this flag alone, for effects
    // and for the map's music.
    Singleton::sessionFlags().aiManyMode = true;
    bus().send(SWAP);
    bus().send(MAP_ACTIVATED);
    EXPECT_THAT(heard(), ElementsAre());
}

TEST_F(Hearing, three_crates_that_break_together_are_no_louder_than_one) {
    start();
    sounds().playSound("hm_sfx_explode_crate");
    const float one = peakOf(listen(1));
    for (const bool multiple : {true, false}) {
        for (int i = 0; i < 3; ++i)
            sounds().playSound("hm_sfx_explode_crate", {.multiple = multiple, .interruptable = true});
        // Three equal waves added up plainly would reach three times the peak. The result has to
        // match a single crate, with `multiple` set or not.
        EXPECT_NEAR(peakOf(listen(1)), one, 0.01);
    }
}

TEST_F(Hearing, a_volley_of_blasts_grows_softer_and_a_lone_one_is_whole_again) {
    start();
    // Each call must really start the effect, hence interruptable; otherwise lastVolume would be
    // left over from an earlier one.
    const auto volumeAfter = [this](double seconds) {
        ground.wait(seconds);
        sounds().playSound(Sounds::SOUND_EXPLODE_ROW_COLUMN, {.interruptable = true});
        return lastVolume;
    };
    // Blasts 0.08 seconds apart bring the volume down to about half, and a pause of 1.5 seconds
    // restores it.
    for (int i = 0; i < 10; ++i) volumeAfter(0.08);
    EXPECT_NEAR(volumeAfter(0.08), 0.5, 0.1);
    EXPECT_GT(volumeAfter(1.5), 0.95);
}

TEST_F(Hearing, all_blasts_at_once_do_not_clip) {
    start();
    for (const std::string& id : Singleton::assetManager().getSoundNames("hm_sfx_explode"))
        sounds().playSound(id);
    const float peak = peakOf(listen(1));
    // The lower bound makes sure that the mix is kept under full scale without being turned down
    // to a murmur.
    EXPECT_GT(peak, 0.7);
    EXPECT_LT(peak, 1);
}

// ---- music ----

TEST_F(Hearing, each_kind_of_level_has_its_music) {
    // Only the beginning of an id is compared, which leaves room for several tunes under one
    // prefix. The goal with "quillon" shows that a goal can outrank the music of its mode.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"mode": "order_fulfillment"})", "hm_mus_levelplay_"},
        {R"({"mode": "boss_battle"})", "hm_mus_boss_bgm_01"},
        {R"({"mode": "clear_tiles"})", "hm_music_zelvin_bgm"},
        {R"({"mode": "collect_target"})", "hm_music_vessa_bgm"},
        {R"({"mode": "collect_target", "goals": [{"armature": "quillon"}]})", "hm_mus_quillon_mode"},
        {R"({"mode": "path"})", "hm_pathmode_mus_bibbo_path"},
        {R"({"mode": "krzd"})", "hm_mus_krzd_mode"},
    };
    start();
    for (const auto& [record, track] : cases) {
        enterLevel(record);
        // Exactly one start per level: neither a second track nor the one of the level before may
        // appear.
        EXPECT_THAT(heard(), ElementsAre(testing::StartsWith(track)));
    }
}

TEST_F(Hearing, the_levels_music_comes_back_when_a_lost_game_is_continued) {
    start();
    bus().send(MAP_ACTIVATED);
    bus().send(MAP_ACTIVATED);
    enterLevel("{}");
    const std::string tune = heard().back();
    EXPECT_THAT(tune, testing::StartsWith("hm_mus_levelplay"));
    // Nothing was lost yet, so this one must start nothing; the list at the end would otherwise
    // hold the tune twice.
    bus().send(CONTINUED);
    bus().send(FAIL_GAME);
    EXPECT_FALSE(system().group("music").isPlaying(tune));
    bus().send(CONTINUED);
    // The very tune from before the loss returns, not another one with the same prefix.
    EXPECT_THAT(heard(), ElementsAre("hm_stg_level_failed", tune));
}

TEST_F(Hearing, music_that_is_switched_on_in_a_level_is_the_levels) {
    start();
    sounds().toggleMusic();
    enterLevel("{}");
    EXPECT_EQ(peakOf(listen(0.5)), 0);
    // Switching music on has to find the level that was entered while it was off.
    sounds().toggleMusic();
    EXPECT_THAT(heard().at(0), testing::StartsWith("hm_mus_levelplay"));
    EXPECT_GT(peakOf(listen(3)), 0.05);
}

// The using-declarations make the two handlers callable from the test, which plays the part of the
// advert.
struct Video : IronSourceManager {
    using IronSourceManager::onClosed, IronSourceManager::onOpened;
};

TEST_F(Hearing, the_background_is_silent_and_music_returns_at_its_own_volume) {
    Video& video = Singleton::service<Video>();
    // At a volume as low as 0.1, music that came back at full volume would be about ten times too
    // loud and miss the tolerance below.
    start(R"({"hm_mus_map_bgm_01": {"isMusic": true, "looping": true, "volume": 0.1}})");
    sounds().playMapMusic();
    const float before = peakOf(listen(3));

    video.onOpened();
    // Activation while the video is still open must not bring the sound back. The half second
    // after it is left out of the measurement.
    sounds().activate();
    ground.wait(0.5);
    EXPECT_EQ(peakOf(listen(1)), 0);

    video.onClosed();
    EXPECT_NEAR(peakOf(listen(3)), before, before / 2);
}

TEST_F(Hearing, a_loop_has_neither_gap_nor_click) {
    start();
    const rt::Sound track = Singleton::assetManager().getSound(Sounds::MUSIC_TITLE_MUSIC);
    EXPECT_NEAR(track.seconds(), 32 * 4 * 0.6, 1e-4);  // 32 bars at 100 beats a minute

    rt::Mixer mixer;
    // Starts one second before the track's end, so the seam lies in the middle of the two seconds
    // recorded.
    mixer.start(1, track, {.looping = true}, track.seconds() - 1);
    Recording around(2 * rt::SAMPLE_RATE);
    mixer.render(around);
    // The second difference is 0 on a straight line and large at a jump, so it finds clicks that a
    // peak would miss. It reads one sample on either side, so `from` must be at least 1.
    const auto sharpestBend = [&](int from, int to) {
        float bend = 0;
        for (int i = from; i < to; ++i)
            bend = std::max(bend, std::abs(around[i + 1].left - 2 * around[i].left + around[i - 1].left));
        return bend;
    };
    constexpr int SEAM = rt::SAMPLE_RATE;
    EXPECT_LT(peakOf({&around[0], &around[10]}), 0.001) << "it fades in";
    // The seam is measured against the music just before it, so no fixed limit is needed: it may
    // not bend more sharply than the tune itself does.
    EXPECT_LT(sharpestBend(SEAM - 20, SEAM + 20), sharpestBend(1, SEAM - 20));
    // Twenty windows of 200 samples cross the seam, and each needs some sound in it; a short gap
    // would leave one of them silent.
    for (int at = SEAM - 2000; at < SEAM + 2000; at += 200)
        EXPECT_GT(peakOf({&around[at], &around[at + 200]}), 0.003) << at - SEAM;
}

TEST_F(Hearing, the_home_tune_comes_in_gently_after_that_of_a_win) {
    start();
    sounds().playSound(Sounds::MUSIC_TITLE_MUSIC);
    // The three are measured one after another: 0 to 0.5 seconds, 0.5 to 1.5, and, after three
    // seconds that the comma discards, 4.5 to 8.5.
    const float first = peakOf(listen(0.5)), second = peakOf(listen(1)),
                later = (listen(3), peakOf(listen(4)));
    EXPECT_LT(first, later / 4);
    EXPECT_LT(second, later / 2);
}

// ---- the package ----

TEST_F(Hearing, every_sound_that_the_code_or_the_content_names_is_in_the_package) {
    start();
    // These scenes are loaded as well because start() brings in only the permanent sounds.
    for (const char* scene : {"sounds-map_heist", "sounds-raceEvent"})
        Singleton::assetLoader().loadSceneAtOnce(scene);
    // Matches a quoted id with a known beginning. The last character may not be an underscore,
    // which leaves out prefixes such as "hm_mus_levelplay_" that are completed at run time.
    const std::regex soundId(
        R"re("((hm_(sfx|mus|music|stg|vo|winstreak|pathmode|last|snail)|sfx|stg|mus)_\w*[^_\W])")re");
    const rt::Value definitions = BootstrapConfig::getConfig(ConfigsNames::SOUNDS_CONFIG)["definitions"];
    int named = 0;
    // The folders are relative, so the test has to run from the project's root.
    for (const char* folder : {"src", "content/config", "content/layouts", "content/rigs"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            std::ifstream text(file.path());
            std::smatch match;
            for (std::string line; file.is_regular_file() && std::getline(text, line);) {
                // Only the first id on a line is looked at.
                if (!std::regex_search(line, match, soundId)) continue;
                ++named;
                // An id with variants needs no recording of its own, but each variant does.
                // Without variants the id itself is looked up.
                rt::Value variants = definitions[match.str(1)]["randomSounds"];
                if (variants.empty()) variants = rt::Value::array({match.str(1)});
                for (const rt::Value& id : variants.elements())
                    EXPECT_TRUE(Singleton::assetManager().getSound(id.toString()))
                        << id.text() << " in " << file;
            }
        }
    }
    // Guards against passing for want of anything to check, for example when the pattern no longer
    // fits the ids.
    EXPECT_GT(named, 160);
}

TEST_F(Hearing, no_effect_is_faint_late_or_too_loud) {
    start();
    for (const std::string& id : Singleton::assetManager().getSoundNames("hm_sfx")) {
        rt::SoundReader reader(Singleton::assetManager().getSound(id));
        // A tenth of a second for the beginning and three seconds for what follows.
        Recording beginning(rt::SAMPLE_RATE / 10), rest(3 * rt::SAMPLE_RATE);
        reader.read(beginning);
        // A read that comes back short means that the effect ended, so it lasts less than 3.1
        // seconds.
        EXPECT_LT(reader.read(rest), rest.size()) << id;
        // Something must be audible within the first tenth of a second, or the effect would lag
        // behind what it belongs to.
        EXPECT_GT(peakOf(beginning), 0.01) << id;
        EXPECT_THAT(std::max(peakOf(beginning), peakOf(rest)),
                    testing::AllOf(testing::Gt(0.08), testing::Lt(0.9)))
            << id;
    }
}

}  // namespace
