/*
 * Checks what the game derives from the device it runs on: stage size, performance flags, notch
 * height, the notification check and the browser's name, and then the network probe. The tests are
 * mainly tables of cases fed to one function. Where a result depends on the platform, pretendToBe
 * first puts that platform into the game configuration, and a Ground supplies the stage and a
 * clock that the test moves. The network test instead talks to a loopback server and waits for the
 * monitor's events.
 */
#include "app/startup/StartupChores.h"
#include "app/watchers/LowMemoryManager.h"
#include "app/watchers/NetStatusMonitor.h"
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "services/device/HostMachine.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/phone/Phone.h"
#include "support/Ground.h"
#include "support/LoopbackServer.h"

#include <gmock/gmock.h>

using namespace game;
using test::LoopbackServer;

namespace {

void pretendToBe(std::string_view platform) {
    Singleton::gameConfig().loadConfigWithDescriptor(rt::Value::object({{"platform", platform}}));
}

}  // namespace

// Windows as narrow as a phone get a short side of 640: 1080 by 1920 gives 1920 * 640 / 1080 =
// 1137.8, rounded to 1138. The limit lies between the ratios 640 / 960 = 0.667, still a phone, and
// 1668 / 2388 = 0.698, where the long side becomes 1024 instead. A window without a size must not
// divide by zero and gives a square.
TEST(Stage, is_640_wide_on_a_phone_and_1024_high_on_anything_wider) {
    const struct {
        StageSize window, stage;
    } cases[] = {{{1080, 1920}, {640, 1138}}, {{1125, 2436}, {640, 1386}}, {{640, 960}, {640, 960}},
                 {{960, 640}, {960, 640}},    {{1536, 2048}, {768, 1024}}, {{1668, 2388}, {715, 1024}},
                 {{2048, 1536}, {1024, 768}}, {{0, 0}, {1024, 1024}}};
    for (const auto& [window, stage] : cases)
        EXPECT_EQ(GameConfig::getWrenlightStageSize(window.width, window.height), stage) << window.width;
}

// The two Android cases sit on either side of the memory limit: 1'100'000'000 bytes still count as
// low, one byte more does not. Both iOS cases pass 0 as memory, so the system string alone must
// tell them apart.
TEST(Device, a_weak_one_draws_less) {
    test::Ground ground;
    const struct {
        const char *platform, *system;
        std::int64_t memory;
        bool lowMemory, skipsFrames;
    } cases[] = {{"android", "Linux", 1'100'000'000, true, false},
                 {"android", "Linux", 1'100'000'001, false, false},
                 {"ios", "OS 9 iPad2,1", 0, true, true},
                 {"ios", "OS 15 iPhone12,1", 0, false, false}};
    for (const auto& [platform, system, memory, lowMemory, skipsFrames] : cases) {
        pretendToBe(platform);
        DevicePerformanceCapabilities device;
        device.setMemoryValue(system, memory);
        EXPECT_EQ(device.LOW_MEMORY, lowMemory) << system << memory;
        EXPECT_EQ(device.DB_FRAME_SKIP, skipsFrames) << system << memory;
    }
}

TEST(Device, low_memory_warnings_count_once_a_minute_and_not_in_the_first) {
    test::Ground ground;
    pretendToBe("android");
    Singleton::service<LowMemoryManager>().registerWarningEvent();
    // The waits add up to 59, 61, 120 and 122 seconds. The warning at 61 is the first to count;
    // the one at 120 comes only 59 seconds after it and is dropped, and the one at 122 counts
    // again. Particles go off with the first counted warning and stay off.
    for (const auto& [seconds, count] : {std::pair{59, 0}, {2, 1}, {59, 1}, {2, 2}}) {
        ground.wait(seconds);
        ground.stage().send(rt::LOW_MEMORY);
        EXPECT_EQ(Singleton::gameConfig().lowMemoryWarningCount, count);
        EXPECT_EQ(Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED, count == 0);
    }
}

TEST(Device, a_notch_comes_from_the_list_of_models_or_else_from_the_safe_area) {
    test::Ground ground({.windowSize = {640, 1000}});
    // Fractions are of the window height of 1000. A model in notchAdjustDevices takes
    // generalNotch, 0.05 * 1000 = 50, even if it has an entry of its own; "own" gives 0.02 * 1000
    // = 20. Other models, and Android whatever the model, fall back to the safe area, whose inset
    // of 10 comes out as 7.
    Singleton::bootstrapConfig().store("NotchConfig", rt::parseJson(R"({"notchAdjustDevices": ["both"],
        "generalNotch": 0.05, "deviceSpecificNotch": {"both": 0.01, "own": 0.02}})"));
    Phone::script().device.set({"safeAreaInset", "top"}, 10);
    const std::tuple<const char*, const char*, float> cases[] = {
        {"ios", "both", 50}, {"ios", "own", 20}, {"ios", "other", 7}, {"android", "both", 7}};
    for (const auto& [platform, model, notch] : cases) {
        pretendToBe(platform);
        Phone::script().device.set("deviceModel", model);
        EXPECT_FLOAT_EQ(PlatformUtil::notchHeight(), notch) << platform << " " << model;
    }
}

TEST(Device, only_an_old_android_goes_without_local_notifications) {
    // True means too old. The number may follow a word, as in "Android 6.0".
    for (const char* old : {"4.4.2", "7", "Android 6.0"})
        EXPECT_TRUE(StartupChores::checkOSVersion(old)) << old;
    // "10.4" and "14" must be read as whole numbers, not by their first digit. An unknown, empty
    // version counts as recent.
    for (const char* recent : {"8.1", "14", "10.4", ""})
        EXPECT_FALSE(StartupChores::checkOSVersion(recent)) << recent;
}

// Browsers also name their relatives: the first string mentions Safari and the second Chrome, so
// the more specific mark has to be looked for first.
TEST(Device, a_browser_goes_by_its_most_telling_mark) {
    EXPECT_EQ(PlatformUtil::browserName("Chrome/90 Safari/537"), "Chrome");
    EXPECT_EQ(PlatformUtil::browserName("Edge/18 Chrome/90"), "Edge");
    EXPECT_EQ(PlatformUtil::browserName("curl"), "[Unknown Browser]");
}

TEST(NetworkProbe, always_ends_with_one_answer_however_often_it_is_asked) {
    const struct {
        std::string response;
        bool online;
    } cases[] = {{LoopbackServer::response(200, "<policy/>"), true},
                 {LoopbackServer::response(200, ""), true},
                 {LoopbackServer::response(503, "busy"), false},
                 {"not a web server", false}};
    for (const auto& [response, online] : cases) {
        // Declared before the monitor, so the server is destroyed after the monitor's reference is
        // gone.
        const LoopbackServer server([text = response](const std::string&) { return text; });
        test::Ground ground;
        const auto probe = rt::make<test::Probe>();
        const auto monitor = rt::make<NetStatusMonitor>(server.address());
        std::vector<bool> answers;
        probe->on(*monitor, NetStatusMonitor::NETWORK_STATUS_CHANGED,
                  [&](bool answer) { answers.push_back(answer); });

        for (std::size_t round = 1; round <= 2; ++round) {
            // Each round asks twice, directly and through the network change, yet must cost one
            // request and bring one answer. A surplus answer would show up in the list below, and
            // a surplus request in the server's count.
            monitor->ping();
            HostMachine::instance().send(HostMachine::NETWORK_CHANGE);
            ground.waitUntil([&] { return answers.size() == round; }, 120);
        }
        EXPECT_THAT(answers, testing::ElementsAre(online, online)) << response;
        EXPECT_EQ(server.requests().size(), 2u) << response;
    }
}
