#include "runtime/clock/FrameClock.h"
#include "runtime/core/Reply.h"
#include "runtime/files/Folder.h"
#include "support/Ground.h"

#include <filesystem>

using namespace rt;
using test::Probe;
using testing::ElementsAre;

namespace {

struct Prize {
    int coins = 7;
    static const FieldList& fields() {
        static const FieldList list{{"coins", &Prize::coins}};
        return list;
    }
};
constexpr Message<> PING{"ping"};
constexpr Message<Prize> WON{"won"};

struct Lifetimes : testing::Test, test::Ground {
    Ref<EventDispatcher> bus = make<EventDispatcher>();
    Ref<Probe> probe = make<Probe>();
    std::string heard;
};

TEST_F(Lifetimes, a_message_reaches_those_who_listened_when_it_was_sent) {
    Ref<Probe> doomed = make<Probe>();
    Handle cancelled;
    probe->once(*bus, PING, [&] {
        heard += "first ";
        cancelled.cancel();
        doomed = nullptr;
        probe->on(*bus, PING, [&] { heard += "late "; });
    });
    cancelled = probe->on(*bus, PING, [&] { heard += "cancelled "; });
    doomed->on(*bus, PING, [&] { heard += "dead "; });

    bus->send(PING);
    EXPECT_EQ(heard, "first cancelled ");
    bus->send(PING);
    EXPECT_EQ(heard, "first cancelled late ");
}

TEST_F(Lifetimes, a_payload_comes_typed_as_text_or_not_at_all) {
    std::vector<int> coins;
    probe->on(*bus, WON, [&](const Prize& prize) { coins.push_back(prize.coins); });
    bus->send(WON, {3});
    bus->sendText("won", Value::object({{"coins", 12}}));
    bus->send(WON);
    EXPECT_THAT(coins, ElementsAre(3, 12, 7));
}

TEST_F(Lifetimes, an_object_that_drops_itself_lives_until_its_callback_returns) {
    const Weak<Probe> weak = probe;
    probe->after(0.5, [&, word = std::string(40, 'x')] {
        probe = nullptr;
        EXPECT_TRUE(weak);
        heard = word;
    });
    probe->after(0.5, [&] { heard = "too late"; });
    wait(1);
    EXPECT_FALSE(weak);
    EXPECT_EQ(heard, std::string(40, 'x'));
}

TEST_F(Lifetimes, a_short_scope_ends_early_and_serves_again) {
    Scope round(*probe);
    auto kept = round.guarded([&] { heard += "kept "; });
    round.every(0.25, [&] { heard += "tick "; });
    wait(0.5);
    kept();
    round.end();
    round.after(0, [&] { heard += "again"; });
    kept();
    wait(1);
    EXPECT_EQ(heard, "tick tick kept again");
}

TEST_F(Lifetimes, a_callback_that_throws_is_reported_and_the_frame_goes_on) {
    expectUncaughtErrors();
    probe->on(stage(), UNCAUGHT_ERROR, [&](const std::string& message) { heard += message; });
    probe->after(0, [] { throw LoadError("no such level"); });
    probe->after(0, [&] { heard += ", and on"; });
    wait(0.1);
    EXPECT_EQ(heard, "no such level, and on");
}

TEST_F(Lifetimes, a_reply_is_given_exactly_once) {
    const auto ask = [&] {
        return Reply<std::string>("cancelled ", [&](std::string answer) { heard += answer; });
    };
    ask()("paid ");
    probe->after(5, [reply = ask()]() mutable { reply("late "); });
    probe = nullptr;
    EXPECT_EQ(heard, "paid cancelled ");
}

TEST_F(Lifetimes, a_dropped_reply_may_let_go_of_the_object_that_held_it) {
    struct Shop : Probe {
        Scope visit{*this};
    };
    Ref<Shop> shop = make<Shop>();
    shop->visit.after(9, [] {});
    shop->visit.after(5, [reply = Reply<>([&] { shop = nullptr; })] {});
    shop->visit.end();
    EXPECT_FALSE(shop);
}

TEST_F(Lifetimes, an_object_that_is_ending_hears_nothing_of_its_own_dropped_replies) {
    probe->on(*bus, PING, [&] { heard += "dead "; });
    probe->after(5, [reply = Reply<>([&] { bus->send(PING); })] {});
    probe = nullptr;
    EXPECT_EQ(heard, "");
}

TEST_F(Lifetimes, last_words_and_fallbacks_that_throw_do_not_end_the_program) {
    struct Sore : Object {
        void ending() override { throw LoadError("last words"); }
    };
    expectUncaughtErrors();
    make<Sore>();
    Reply<>([] { throw LoadError("fallback"); });
    EXPECT_TRUE(complainedOf("last words"));
    EXPECT_TRUE(complainedOf("fallback"));
}

TEST_F(Lifetimes, a_frame_runs_timers_then_the_clock_and_only_timers_in_the_background) {
    probe->on(stage(), ENTER_FRAME, [&] { heard += "frame "; });
    probe->everyFrame([&](double) { heard += "clock "; });
    probe->afterMs(10, [&] { heard += "later "; });
    probe->afterMs(0, [&] { heard += "soon "; });
    runtime().step();
    EXPECT_EQ(std::exchange(heard, ""), "soon later clock frame ");

    runtime().enterBackground();
    probe->everyMs(1000, [&] { heard += "second "; });
    runtime().step(10);
    wait(1);
    EXPECT_EQ(heard, "second second ");
}

TEST_F(Lifetimes, something_added_twice_to_the_clock_ticks_once) {
    struct Wheel : Object {
        double turned = 0;
        void advance(double seconds) { turned += seconds; }
    };
    const Ref<Wheel> wheel = make<Wheel>();
    runtime().clock().add(*wheel);
    runtime().clock().add(*wheel);
    wait(1);
    runtime().clock().remove(*wheel);
    wait(1);
    EXPECT_NEAR(wheel->turned, 1, 1e-6);
}

TEST(Files, a_folder_keeps_whole_files_and_lets_no_path_out) {
    const test::TempFolder temporary;
    const Folder storage(temporary / "player", Folder::Access::ReadWrite);
    EXPECT_GT(storage.freeSpace(), 0u);
    EXPECT_FALSE(storage.write("store/b", "old"));
    EXPECT_FALSE(storage.write("store/b", std::string("n\0w", 3)));
    EXPECT_FALSE(storage.write("store/a", ""));
    EXPECT_EQ(storage.read("store/b"), std::string("n\0w", 3));
    EXPECT_THAT(storage.list("store"), ElementsAre("a", "b"));
    EXPECT_EQ(storage.read("store"), std::nullopt);

    for (const std::string& path : {std::string("../out"), temporary / "out", std::string("store/../../out")})
        EXPECT_TRUE(storage.write(path, "x")) << path;
    EXPECT_TRUE(Folder(storage.root(), Folder::Access::ReadOnly).write("c", "x"));
    EXPECT_TRUE(storage.write("store/b/below_a_file", "x"));
}

TEST(Files, only_one_game_at_a_time_has_a_folder) {
    const test::TempFolder temporary;
    std::optional<FolderLock> first(temporary / "player");
    EXPECT_EQ(std::filesystem::status(temporary / "player").permissions(), std::filesystem::perms::owner_all);
    EXPECT_FALSE(first->isTakenByAnother());
    EXPECT_TRUE(FolderLock(temporary / "player").isTakenByAnother());
    first.reset();
    EXPECT_FALSE(FolderLock(temporary / "player").isTakenByAnother());
}

}  // namespace
