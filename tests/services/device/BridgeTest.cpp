/*
 * Runs a native library wrapper against an extension invented here, to check calls in both
 * directions. Torch is the game's side and PretendTorch the phone's; they find each other through
 * a shared id. Answers to a call come back at once, while messages, status events and callbacks
 * from the phone arrive on a later turn, so the tests wait before they look at them.
 */
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/device/bridge/NativeLibrary.h"
#include "services/device/phone/Extension.h"
#include "support/Ground.h"

namespace {

using namespace game;
using rt::parseJson, rt::Value;

const char* const FAILURE =
    R"({"message": "m", "error": {"message": "x", "cause": "y", "stacktrace": ["a", "b"]}})";

// Each function sets off one kind of traffic. "tell" calls the game's method named by its first
// argument and passes on the rest, "raise" sends its text as a status event, and "blink" retains
// the callback it is given, because the answer comes only after the call has returned.
class PretendTorch : public Extension {
    Functions functions() override {
        return {{"echo", [](Arguments given) { return given[0]; }},
                {"tell", does([this](Arguments given) { tell(given.text(0), given.withoutFirst()); })},
                {"raise", does([this](Arguments given) { raise(given.text(0)); })},
                {"blink", does([this](Arguments given) { callBack(retain(given.at(0)), {"blinked"}); })}};
    }
};
// The id must match the one Torch passes to NativeLibrary. The entry is for Android only, so on
// another platform the extension counts as absent. As a global it is in place before the tests
// run.
const Extensions::Entry<PretendTorch> ENTRY{"example.torch", "torch", Form::Bridge, ANDROID};

// Both ways in append to the same text, so the order of arrival can be checked as well as the
// content.
struct Torch : NativeLibrary {
    Torch() : NativeLibrary("example.torch", "Torch") {}
    Methods nativeMethods() override {
        return {{"onLit", told([this](const NativeArguments& given) { heard += given.text(0); })}};
    }
    void context_statusEventHandler(const StatusEvent& status) override { heard += status.level; }

    std::string heard;
};

struct Bridge : testing::Test {
    // The body runs after the members are built, so Ground already stands when the platform is
    // set. The tests create their Torch later and therefore see Android.
    Bridge() { Singleton::gameConfig().descriptor.set("platform", "android"); }
    test::Ground game;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

TEST_F(Bridge, unwraps_answers_and_throws_failures) {
    const auto torch = rt::make<Torch>();
    EXPECT_EQ(torch->call("echo", {7}).value, 7);
    // An answer of 0 or false comes out as absent, so a caller cannot tell it from no answer at
    // all.
    for (const Value& empty : {Value(0), Value(false), Value("")})
        EXPECT_TRUE(torch->call("echo", {empty}).value.isAbsent());
    // An unknown function is the caller's mistake and throws ArgumentError, while a known one that
    // fails on the phone throws NativeError.
    EXPECT_THROW(torch->call("melt"), ArgumentError);
    game.phone().fail("echo");
    EXPECT_THROW(torch->call("echo", {7}), NativeError);

    const NativeError error(parseJson(FAILURE), "s");
    EXPECT_STREQ(error.what(), "s - m - x - y");
    EXPECT_EQ(error.stackTrace, "a\nby\n");
}

TEST_F(Bridge, is_silent_where_the_extension_is_absent_or_refuses_it) {
    // On Android the extension exists but refuses this function, which leaves the library without
    // a context. On the desktop there is no extension at all. In both cases a call quietly returns
    // nothing instead of throwing.
    game.phone().fail("setTeskThis");
    for (const char* platform : {"android", "desktop"}) {
        Singleton::gameConfig().descriptor.set("platform", platform);
        const auto torch = rt::make<Torch>();
        EXPECT_FALSE(torch->contextAvailable());
        EXPECT_TRUE(torch->call("echo", {7}).value.isAbsent());
    }
    // The calls must have stopped in the library and never have reached the phone.
    EXPECT_THAT(game.phone().calls("echo"), testing::IsEmpty());
}

TEST_F(Bridge, hears_the_native_side_on_a_later_turn_and_keeps_its_own_calls_from_the_owner) {
    const auto torch = rt::make<Torch>();
    std::string logged;
    probe->on(*torch, NativeLibrary::LOGGING,
              [&](const NEXLogEvent& event) { logged = event.error()->what(); });
    probe->on(NativeEvents::instance(), NativeEvents::ResourcesRemappedEvent, [&] { logged += " remapped"; });
    torch->call("tell", {"onLit", "bright "});
    // The library handles this name itself: it becomes a LOGGING event and is not looked up among
    // Torch's methods. The remapping status below likewise goes to NativeEvents and not to Torch's
    // handler.
    torch->call("tell", {"onLogReceived", parseJson(FAILURE)});
    torch->call("raise", {"HOT"});
    torch->call("raise", {"NEX_RESOURCES_REMAPPED"});
    // Nothing may be delivered while the calls are still running; everything comes after the wait.
    EXPECT_EQ(torch->heard, "");
    game.wait(0.1);
    EXPECT_EQ(torch->heard, "bright HOT");
    EXPECT_EQ(logged, "m - x - y remapped");
    EXPECT_THROW(torch->tk3MethodHandler("onMelted", {}), ArgumentError);
}

TEST_F(Bridge, keeps_a_callback_until_the_native_side_releases_it) {
    const auto torch = rt::make<Torch>();
    std::string told;
    auto callback = rt::make<NativeCallback>([&](const NativeArguments& given) { told += given.text(0); });
    const rt::Weak<NativeCallback> watched = callback;
    // The exchange gives up the test's own reference, so from here on only the native side's hold
    // keeps the callback alive.
    torch->call("blink", {std::exchange(callback, nullptr)});
    EXPECT_TRUE(watched);
    game.wait(0.1);
    EXPECT_EQ(told, "blinked");
    EXPECT_FALSE(watched);
    // Numbers are not reused: the callback had the first one, and although it has been released,
    // the next object gets 2.
    EXPECT_EQ(torch->tk3MethodHandler("__retainObject", {"next"}).value, 2);
}

TEST_F(Bridge, a_native_exception_becomes_an_uncaught_error_unless_somebody_listens) {
    game.expectUncaughtErrors();
    const auto torch = rt::make<Torch>();
    std::string heard;
    for (const char* source : {"first", "second"}) {
        torch->tk3MethodHandler("reportUncaughtException",
                                {Value::object({{"log", parseJson(FAILURE)}, {"source", source}})});
        // The wait must come before the listener is added. The error is delivered on a later turn,
        // and a listener added earlier would catch "first" too, which is meant to end up among the
        // complaints.
        game.wait(0.1);
        probe->on(NativeEvents::instance(), NativeEvents::NEXUncaughtErrorEvent,
                  [&](const NativeError& error) { heard += error.what(); });
    }
    EXPECT_THAT(game.complaints(), testing::ElementsAre("Uncaught error: first - m - x - y"));
    EXPECT_EQ(heard, "second - m - x - y");
}

TEST_F(Bridge, every_extension_of_the_phone_has_its_descriptor) {
    // The made-up extension is registered along with the real ones but has no descriptor, so it is
    // the one exception.
    for (const auto& [id, installed] : Extensions::all())
        EXPECT_EQ(NEXInfo::read(id).has_value(), id != "example.torch") << id;
    EXPECT_EQ(NativeEvents::instance().getNEXInfo()->version, "1.0.0");
}

}  // namespace
