#include "app/NotificationType.h"
#include "app/Singleton.h"
#include "runtime/sound/SoundSystem.h"
#include "sound/Sounds.h"
#include "support/Game.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;

namespace {

struct HearingALevel : testing::TestWithParam<int> {};

TEST_P(HearingALevel, every_sound_that_play_asks_for_is_there) {
    test::Game game;
    game.toTitle();
    std::set<std::string> heard;
    bool over = false;
    const auto ear = rt::make<test::Probe>();
    ear->on(game.runtime().get<rt::SoundSystem>(), rt::SoundSystem::STARTED,
            [&](const rt::StartedSound& sound) { heard.insert(sound.id); });
    ear->on(Singleton::notificationDispatcher(), NotificationType::COMPLETE_GAME, [&] { over = true; });
    ear->on(Singleton::notificationDispatcher(), NotificationType::FAIL_GAME, [&] { over = true; });

    game.toLevel(GetParam());
    game.command("autoplay");
    game.waitUntil([&] { return over; }, 120);
    game.wait(5);

    EXPECT_THAT(Singleton::soundManager().soundsNotLoaded(), ElementsAre());
    for (const rt::Name expected : {Sounds::SOUND_BOTTLE_DRAG, Sounds::SOUND_BOTTLE_MATCH_01})
        EXPECT_THAT(heard, Contains(expected.text()));
}

INSTANTIATE_TEST_SUITE_P(, HearingALevel, testing::Values(1, 6, 12, 16, 20));

}  // namespace
