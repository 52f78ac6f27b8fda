#include "board/session/GameController.h"
#include "runtime/sound/SoundSystem.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/sound/Sounds.h"
#include "support/Player.h"

using namespace game;
using test::Player;
using testing::ElementsAre;

namespace {

using Ids = std::vector<std::string>;

// The loudest 0.4 seconds, in decibels.
double loudestMomentOf(const std::vector<rt::StereoSample>& recording) {
    constexpr std::size_t MOMENT = rt::SAMPLE_RATE * 2 / 5;
    const auto energyOf = [&](std::size_t at) {
        return std::pow(recording[at].left, 2) + std::pow(recording[at].right, 2);
    };
    double energy = 0, most = 0;
    for (std::size_t at = 0; at < recording.size(); ++at) {
        energy += energyOf(at) - (at < MOMENT ? 0 : energyOf(at - MOMENT));
        most = std::max(most, energy);
    }
    return 10 * std::log10(most / MOMENT);
}

struct HearingTheGame : testing::Test {
    HearingTheGame() {
        game.toTitle();
        ear->on(sound(), rt::SoundSystem::STARTED,
                [this](const rt::StartedSound& started) { heard.push_back(started.id); });
    }
    rt::SoundSystem& sound() { return game.runtime().get<rt::SoundSystem>(); }
    long timesHeard(std::string_view beginning) const {
        return std::ranges::count_if(heard, [&](const std::string& id) { return id.starts_with(beginning); });
    }
    std::string lastLevelTune() const {
        std::string tune;
        for (const std::string& id : heard)
            if (id.starts_with("hm_mus_levelplay")) tune = id;
        return tune;
    }

    test::Player game;
    rt::Ref<test::Probe> ear = rt::make<test::Probe>();
    Ids heard;
};

TEST_F(HearingTheGame, the_music_of_home_waits_until_the_level_is_left) {
    game.enterWithOneMove(20);
    const long atHome = timesHeard("hm_mus_map");
    game.swipeOnce();
    game.giveUp();
    game.press("replayButton");
    game.press("PregameRevampPopup/exitButton");
    EXPECT_EQ(timesHeard("hm_mus_map"), atHome);
    ASSERT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(timesHeard("hm_mus_map"), atHome + 1);
}

TEST_F(HearingTheGame, levels_with_customers_have_three_tunes_and_playing_on_keeps_the_one_that_runs) {
    game.enterWithOneMove(20);
    game.swipeOnce();
    const long before = timesHeard("hm_mus_");
    game.press("OOMRevampPopup/playButton");
    game.waitForTheBoard();
    EXPECT_EQ(timesHeard("hm_mus_"), before);
    while (Player::board().matchManager().moveLeft() > 0) game.swipeOnce();

    std::set<std::string> tunes;
    for (int attempt = 0; attempt < 12; ++attempt) {
        game.giveUp();
        while (Player::hearts() == 0) game.runtime().step(60);
        game.press("replayButton");
        tunes.insert(lastLevelTune());
        game.press("PregameRevampPopup/button_next");
        game.swipeOnce();
    }
    EXPECT_EQ(tunes.size(), 3);
}

TEST_F(HearingTheGame, a_tapped_fruit_answers) {
    game.toLevel(2);
    game.wait(7);
    heard.clear();
    game.tap({320, 745});
    game.wait(0.1);
    EXPECT_THAT(heard, ElementsAre("hm_sfx_piece_select"));
}

struct HearingALevel : HearingTheGame, testing::WithParamInterface<int> {};

TEST_P(HearingALevel, every_swap_and_match_sounds_once_and_nothing_piles_up) {
    int swaps = 0, matches = 0;
    bool over = false;
    ear->on(bus(), NotificationType::SWAP, [&] { ++swaps; });
    ear->on(bus(), NotificationType::BLOCKS_MATCH, [&] { ++matches; });
    ear->on(bus(), NotificationType::COMPLETE_GAME, [&] { over = true; });
    ear->on(bus(), NotificationType::FAIL_GAME, [&] { over = true; });
    ear->on(bus(), rt::Message<>{NotificationType::START_GAME.name},
            [this] { game.runtime().random() = rt::Random(1); });  // always the same game

    game.toLevel(GetParam());
    sound().startRecording();
    game.command("autoplay");
    ASSERT_TRUE(game.waitUntil([&] { return over || game.shows("OOMRevampPopup"); }, 180));
    game.wait(5);

    EXPECT_THAT(Singleton::soundManager().soundsNotLoaded(), ElementsAre());
    EXPECT_GT(swaps, 3);
    EXPECT_EQ(timesHeard("hm_sfx_bottle_drag"), swaps);
    EXPECT_EQ(timesHeard("hm_sfx_bottle_match"), matches);
    EXPECT_LT(loudestMomentOf(sound().takeRecording()), -9);
}

INSTANTIATE_TEST_SUITE_P(, HearingALevel, testing::Values(1, 6, 12, 15, 16, 20));

}  // namespace
