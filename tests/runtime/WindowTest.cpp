// What the machine tells the runtime: the window's events, and the time of day.
#include "runtime/gl/Window.h"

#include "runtime/clock/LocalTime.h"
#include "runtime/controls/Button.h"
#include "support/Ground.h"

#include <SDL.h>

namespace {

using namespace rt;

struct WindowEvents : testing::Test, test::Ground {
    WindowEvents() { SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); }

    void arrive(SDL_Event event) {
        SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0);
        window.deliverEvents(runtime());
    }
    void tell(Uint8 happening) { arrive({.window = {.type = SDL_WINDOWEVENT, .event = happening}}); }
    void inTheMiddle(Uint32 type, Uint8 button = SDL_BUTTON_LEFT) {
        const int half = int(window.pixelSize().width) / 2;
        arrive({.button = {.type = type, .button = button, .x = half, .y = half}});
    }
    template <class T> void record(const Message<T>& message) {
        probe->on(stage(), message, [this, name = message.name] { heard.push_back(name); });
    }

    Window window{Window::Kind::OffScreen, "", {}};
    Ref<test::Probe> probe = make<test::Probe>();
    std::vector<Name> heard;
};

TEST_F(WindowEvents, only_the_left_button_clicks_and_not_when_the_focus_went_meanwhile) {
    auto& button = stage().add<Button>("Play");
    button.setPosition(Rect::of(stage().size()).center() - Point{10, 10});
    wait(0.1);
    record(TRIGGERED);
    for (const Uint8 which : {SDL_BUTTON_RIGHT, SDL_BUTTON_LEFT}) {
        inTheMiddle(SDL_MOUSEBUTTONDOWN, which);
        inTheMiddle(SDL_MOUSEBUTTONUP, which);
    }
    EXPECT_EQ(heard.size(), 1u);

    inTheMiddle(SDL_MOUSEBUTTONDOWN);
    tell(SDL_WINDOWEVENT_FOCUS_LOST);
    inTheMiddle(SDL_MOUSEBUTTONUP);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(WindowEvents, minimising_coming_back_and_closing_are_each_announced_once) {
    for (const auto& message : {DEACTIVATE, ACTIVATE, EXITING}) record(message);
    for (const Uint8 happening : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_HIDDEN, SDL_WINDOWEVENT_SHOWN,
                                  SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED})
        tell(happening);
    arrive({.type = SDL_QUIT});
    arrive({.type = SDL_QUIT});
    EXPECT_EQ(heard, (std::vector{DEACTIVATE.name, ACTIVATE.name, DEACTIVATE.name, EXITING.name}));
}

TEST_F(WindowEvents, escape_is_the_back_key) {
    std::vector<Key> keys;
    probe->on(stage(), KEY_DOWN, [&](const KeyPress& press) { keys.push_back(press.key); });
    for (const SDL_Keycode code : {SDLK_ESCAPE, SDLK_F1, SDLK_KP_ENTER})
        arrive({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = code}}});
    EXPECT_EQ(keys, (std::vector{Key::Back, Key::F1, Key::Enter}));
}

TEST(TimeOfDay, midnight_is_the_players_own) {
    constexpr Milliseconds HOUR = 3'600'000, DAY = 24 * HOUR, UTC_MIDNIGHT = 20'000 * DAY;
    EXPECT_EQ(TimeSource(UTC_MIDNIGHT + HOUR, 9 * 60).localMidnight(), UTC_MIDNIGHT - 9 * HOUR);
    EXPECT_EQ(TimeSource(UTC_MIDNIGHT + HOUR, -5 * 60).localMidnight(), UTC_MIDNIGHT - 19 * HOUR);

    const TimeSource machine;
    const Milliseconds midnight = machine.localMidnight();
    EXPECT_LE(midnight, machine.now());
    EXPECT_GT(midnight, machine.now() - DAY - HOUR);
}

TEST(Clock, an_hour_of_another_day_is_that_hour_also_after_a_clock_change) {
    const char* before = std::getenv("TZ");
    const std::string zone = before ? before : "";
    const std::time_t now = std::time(nullptr);
    std::tm today{};
    gmtime_r(&now, &today);
    // Summer time begins tomorrow, and lasts for half a year.
    const int tomorrow = (today.tm_yday + 1) % 365;
    setenv("TZ",
           ("WIN0SUM," + std::to_string(tomorrow) + "," + std::to_string((tomorrow + 180) % 365)).c_str(), 1);
    tzset();
    for (const int days : {0, 1, 2, 3}) {
        const std::time_t moment = localTime(TimeSource(), days, 9) / 1000;
        std::tm there{};
        localtime_r(&moment, &there);
        EXPECT_EQ(there.tm_hour, 9) << days;
    }
    zone.empty() ? unsetenv("TZ") : setenv("TZ", zone.c_str(), 1);
    tzset();
}

}  // namespace
