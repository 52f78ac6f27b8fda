#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "services/gs/state/FileStore.h"
#include "services/gs/state/StorePersistence.h"
#include "support/Ground.h"

#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre;

namespace {

struct Store : testing::Test {
    // Opens a new store. The previous one is destroyed first, and can write nothing more, as after a kill.
    void start(const char* descriptor = "{}") {
        store = nullptr;
        store = rt::make<FileStore>(debug);
        for (const auto& notice : {FileStore::DEACTIVATED, FileStore::REACTIVATED})
            probe->on(*store, notice, [this, notice] { notices.push_back(notice.name.text()); });
        probe->on(*store, FileStore::DAMAGED, [this](StorageDamage damage) {
            notices.push_back(damage == StorageDamage::Lost ? "lost" : "restored");
        });
        store->open(parseJson(descriptor));
    }
    void save(std::string_view key, const Value& value) {
        store->setValue(key, value);
        store->commit();
    }
    void put(std::string_view path, std::string_view bytes) { ASSERT_FALSE(disk().write(path, bytes)); }
    const rt::Folder& disk() { return ground.runtime().storage(); }
    Value onDisk(const std::string& key) { return StoreFiles(disk(), "").read(key).value; }

    test::Ground ground;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    rt::Ref<Debug> debug = rt::make<Debug>();
    rt::Ref<FileStore> store;
    std::vector<std::string> notices;
};

// While this object exists, no file of this process may grow beyond a few bytes.
class FullDisk {
public:
    FullDisk() : _handler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit tiny{4, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tiny);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_before);
        std::signal(SIGXFSZ, _handler);
    }

private:
    void (*_handler)(int);
    rlimit _before;
};

struct Purse final : Persistable {
    std::string_view defaultKey() const override { return "purse"; }
    int persistableVersion() const override { return 3; }
    void recover(std::string_view, int version, const Value& blob) override {
        if (blob.isText()) throw std::runtime_error("no number");
        coins = blob.toInt() * (version < 3 ? 10 : 1);
    }
    Value persist(std::string_view) override {
        ++saves;
        if (coins < 0) throw std::runtime_error("in debt");
        return coins;
    }

    int coins = 90, saves = 0;
};

}  // namespace

TEST_F(Store, writes_a_second_after_the_last_change_and_at_most_six_after_the_first) {
    start();
    ground.wait(2);
    for (int change = 0; change < 7; ++change) {
        EXPECT_TRUE(onDisk("n").isAbsent()) << change;
        store->setValue("n", change);
        ground.wait(0.9);
    }
    EXPECT_EQ(onDisk("n"), 6);
}

TEST_F(Store, writes_at_once_in_the_background_and_when_the_game_ends) {
    start();
    store->setValue("a/b", 1);
    ground.runtime().enterBackground();
    EXPECT_EQ(onDisk("a/b"), 1);
    store->delValue("a/b");
    EXPECT_TRUE(onDisk("a/b").isAbsent());

    ground.runtime().enterForeground();
    store->setValue("c", 2);
    ground.runtime().quit();
    EXPECT_EQ(onDisk("c"), 2);
}

TEST_F(Store, a_kill_at_any_moment_leaves_one_whole_save) {
    // The first games are killed after a short time. On a busy machine, perhaps none has saved by then.
    // So further games get more and more time, until one has saved.
    constexpr int SHORT_LIVES = 40, LONG_LIVES = 11;
    for (int attempt = 0; attempt < SHORT_LIVES + LONG_LIVES; ++attempt) {
        start();
        if (attempt >= SHORT_LIVES && store->getValue("coins").toInt() > 0) break;
        const pid_t game = fork();
        for (int n = store->getValue("coins").toInt() + 1; game == 0 && n < INT_MAX; ++n) {
            for (const char* key : {"coins", "goods", "hearts"}) store->setValue(key, n);
            store->commit();
        }
        const int before = store->getValue("coins").toInt();
        usleep(attempt < SHORT_LIVES ? 500 + 331 * attempt : 25'000 << (attempt - SHORT_LIVES));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);

        start();
        EXPECT_GE(store->getValue("coins").toInt(), before);
        EXPECT_EQ(store->getValue("coins"), store->getValue("goods"));
        EXPECT_EQ(store->getValue("coins"), store->getValue("hearts"));
    }
    EXPECT_GT(store->getValue("coins").toInt(), 0);
    EXPECT_THAT(notices, testing::IsEmpty());
}

TEST_F(Store, a_save_that_stopped_between_two_files_is_finished_by_the_next_start) {
    start();
    save("coins", 90);
    put("store/hearts.dat.tmp/in the way", "");
    store->setValue("coins", 0);
    save("hearts", 5);
    disk().remove("store/hearts.dat.tmp");
    ASSERT_TRUE(onDisk("hearts").isAbsent());

    start();
    ground.wait(1.1);
    EXPECT_EQ(onDisk("coins"), 0);
    EXPECT_EQ(onDisk("hearts"), 5);
}

TEST_F(Store, a_journal_that_was_left_over_never_undoes_a_later_save_of_one_key) {
    put("store/journal", rt::compress(rt::writeAmf3("coins") + rt::writeAmf3(90)));
    // This bypasses the store, which would add keys of its own to the first save.
    ASSERT_FALSE(StoreFiles(disk(), "").write({{"coins", rt::writeAmf3(120)}}));

    start();
    EXPECT_EQ(store->getValue("coins"), 120);
}

TEST_F(Store, a_damaged_file_is_set_aside_and_the_one_before_it_used) {
    start();
    for (const int level : {7, 8}) save("level", level);
    save("once", 1);
    put("store/level.dat", "torn");
    put("store/once.dat", "");

    start();
    EXPECT_EQ(store->getValue("level"), 7);
    EXPECT_FALSE(store->hasValue("once"));
    EXPECT_THAT(notices, ElementsAre("restored", "lost"));
    EXPECT_EQ(disk().read("damaged/store/level.dat"), "torn");

    start();
    EXPECT_EQ(store->getValue("level"), 7);
    EXPECT_EQ(notices.size(), 2u);

    put("store/level.dat", "torn again");
    start();
    EXPECT_EQ(store->getValue("level"), 7);
    EXPECT_EQ(disk().read("damaged/store/level.dat"), "torn");
    EXPECT_EQ(disk().read("damaged/store/level.dat.2"), "torn again");
}

TEST_F(Store, a_file_that_is_a_copy_of_another_is_set_aside_and_early_ones_without_a_name_are_not) {
    const auto copy = [this](const char* from, const char* to) { put(to, disk().read(from).value()); };
    start();
    for (const int level : {7, 8}) save("level", level);
    save("coins", 90);
    copy("store/coins.dat", "store/level.dat");
    put("store/hearts.dat", rt::compress(rt::writeAmf3(5)));

    start();
    EXPECT_EQ(store->getValue("level"), 7);
    EXPECT_EQ(store->getValue("hearts"), 5);
    EXPECT_THAT(notices, ElementsAre("restored"));

    ground.wait(2);  // until the store has written hearts.dat again, now with its key
    copy("store/hearts.dat", "store/coins.dat");
    start();
    EXPECT_FALSE(store->hasValue("coins"));
    EXPECT_THAT(notices, ElementsAre("restored", "lost"));
}

TEST_F(Store, a_full_disk_keeps_the_old_save_and_the_new_one_follows_when_there_is_room) {
    start();
    save("level", 7);
    std::vector<bool> outcomes;
    {
        const FullDisk full;
        store->setValue("level", 8, [&](bool success) { outcomes.push_back(success); });
        ground.wait(12);
        store->setValue("coins", 100);
    }
    EXPECT_EQ(store->getValue("level"), 8);
    EXPECT_EQ(onDisk("level"), 7);

    ground.wait(5.1);
    EXPECT_EQ(onDisk("level"), 8);
    EXPECT_EQ(onDisk("coins"), 100);
    EXPECT_THAT(outcomes, ElementsAre(false, true));
    EXPECT_TRUE(ground.complainedOf(
        "store/level.dat),ctx=writeStore(key=level),err=err(0,Error,File too large),info=diskFree="));
    EXPECT_THAT(notices, ElementsAre("gsStoreDeactivated", "gsStoreReactivated"));
}

TEST_F(Store, a_write_that_failed_is_tried_again_on_coming_back_from_the_background) {
    start();
    store->setValue("level", 8);
    {
        const FullDisk full;
        ground.runtime().enterBackground();
    }
    ground.runtime().enterForeground();
    EXPECT_EQ(onDisk("level"), 8);
}

TEST_F(Store, only_a_simulator_starts_afresh_under_another_device_id) {
    for (const std::string isSimulator : {"false", "true"}) {
        const std::string device = R"({"isSimulator": )" + isSimulator + R"(, "deviceIdentifier": )";
        start((device + "1}").c_str());
        save("level", 7);
        start((device + "2}").c_str());
        EXPECT_EQ(store->hasValue("level"), isSimulator == "false");
    }
}

TEST_F(Store, starts_afresh_when_asked_or_for_another_server) {
    const auto at = [](std::string url) {
        return R"({"backendDomains": {"current": "new.example", "former": "old.example"}, "http": {"url": ")" +
               url + R"("}})";
    };
    const std::string old = at("https://a.old.example/"), here = at("http://127.0.0.1:8642/");
    const struct {
        std::string before, descriptor;
        bool kept, keptAside;
    } cases[] = {{old, at("https://a.old.example:99/b/"), true, false},
                 {old, at("https://b.new.example/"), true, false},
                 {here, at("http://localhost:8642/"), true, false},
                 {old, R"({"reset": true})", false, false},
                 {old, at("https://staging.new.example/"), false, true}};
    for (const auto& [before, descriptor, kept, keptAside] : cases) {
        disk().remove("store");
        start(before.c_str());
        for (const int level : {7, 8}) save("level", level);
        start(descriptor.c_str());
        EXPECT_EQ(store->hasValue("level"), kept) << descriptor;
        EXPECT_EQ(disk().exists("former/store/level.dat"), keptAside) << descriptor;
    }
}

// A kill always leaves the latest coins in the journal.
TEST_F(Store, each_server_has_one_of_its_own_and_the_player_returns_to_it) {
    const auto startAt = [&](std::string host, std::string reset = "false") {
        start((R"({"http": {"url": "https://)" + host + R"(/"}, "reset": )" + reset + "}").c_str());
    };
    startAt("a.example");
    save("level", 1);
    // Earlier versions set a store aside at each change, and never took one back.
    for (const char* former : {"/former/store", "/former/store.2"}) {
        std::filesystem::create_directory(disk().root() + "/former");
        std::filesystem::copy(disk().root() + "/store", disk().root() + former);
    }
    std::map<std::string, int> levels{{"a.example", 1}};
    int level = 1;
    for (const char* host : {"a.example", "b.example", "a.example", "c.example", "b.example", "a.example",
                             "c.example", "a.example", "b.example"}) {
        startAt(host);
        EXPECT_EQ(store->getValue("level").toInt(), levels[host]) << host;
        if (levels[host] > 1) {
            EXPECT_EQ(store->getValue("coins").toInt(), levels[host]) << host;
        }
        save("level", levels[host] = ++level);
        put("store/journal", rt::compress(rt::writeAmf3("coins") + rt::writeAmf3(level)));
    }
    EXPECT_EQ(disk().list("former").size(), 4u);

    put("reset.data", "\1");  // the player has deleted the account at b.example
    startAt("a.example", "true");
    EXPECT_EQ(store->getValue("level"), levels["a.example"]);
    EXPECT_FALSE(disk().exists("reset.data"));
    startAt("b.example");
    EXPECT_FALSE(store->hasValue("level"));
}

TEST_F(Store, that_cannot_be_set_aside_is_not_given_to_another_server) {
    start(R"({"http": {"url": "https://a.example/"}})");
    save("level", 7);
    put("former", "a file in its way");
    EXPECT_THROW(start(R"({"http": {"url": "https://b.example/"}})"), rt::LoadError);
    disk().remove("former");
    {
        const FullDisk full;
        EXPECT_THROW(start(R"({"http": {"url": "https://b.example/"}})"), rt::LoadError);
    }
    start(R"({"http": {"url": "https://a.example/"}})");
    EXPECT_EQ(store->getValue("level"), 7);
}

TEST_F(Store, comes_back_although_the_game_was_killed_as_soon_as_it_had_changed_the_server) {
    start(R"({"http": {"url": "https://a.example/"}})");
    save("level", 7);
    start(R"({"http": {"url": "https://b.example/"}})");
    start(R"({"http": {"url": "https://a.example/"}})");
    EXPECT_EQ(store->getValue("level"), 7);
}

TEST_F(Store, a_developers_reset_flag_empties_it_at_the_next_start_and_only_then) {
    start();
    debug->setDebug(DebugFlags::NVM_RESET);
    save("level", 7);
    start();
    EXPECT_FALSE(store->hasValue("level"));

    save("level", 1);
    start();
    EXPECT_TRUE(store->hasValue("level"));

    store = nullptr;
    debug->setDebug(DebugFlags::NVM_RESET);
    start();
    EXPECT_FALSE(store->hasValue("level"));
}

TEST_F(Store, takes_over_an_early_versions_file_once) {
    put("gs-persist.dat", "torn");
    put("gs-persist.bak", rt::compress(R"({"level": 7})"));
    start();
    store->commit();
    EXPECT_EQ(onDisk("level"), 7);

    start(R"({"reset": true})");
    start();
    EXPECT_FALSE(store->hasValue("level"));
}

TEST_F(Store, an_object_recovers_its_record_unless_that_is_corrupt) {
    const std::pair<const char*, int> cases[] = {{"null", 90},
                                                 {R"({"v": 3, "d": 5})", 5},
                                                 {R"({"v": 1, "d": 5})", 50},
                                                 {R"({"v": "3", "d": 5})", 90},
                                                 {R"({"v": 3})", 90}};
    for (const auto& [stored, coins] : cases) {
        start();
        store->setValue("purse", parseJson(stored));
        const auto registry = rt::make<StorePersistence>(store);
        Purse purse;
        const auto handle = registry->registerObject(purse);
        EXPECT_EQ(store->getValue("purse"), Value::object({{"v", 3}, {"d", coins}})) << stored;
    }
}

TEST_F(Store, a_record_that_its_object_cannot_take_stays_as_it_was) {
    start();
    const Value record = parseJson(R"({"v": 4, "d": "plenty"})");
    store->setValue("purse", record);
    const auto registry = rt::make<StorePersistence>(store);
    Purse purse;
    const auto handle = registry->registerObject(purse);
    EXPECT_FALSE(handle.ok());
    EXPECT_EQ(store->getValue("purse"), record);
}

TEST_F(Store, a_callback_that_throws_does_not_keep_the_next_from_hearing) {
    start();
    bool heard = false;
    store->setValue("coins", 1, [](bool) { throw std::runtime_error("careless"); });
    store->setValue("coins", 2, [&](bool success) { heard = success; });
    store->commit();
    EXPECT_TRUE(heard);
}

TEST_F(Store, many_changes_in_a_turn_cost_one_save_which_a_commit_does_not_miss) {
    start();
    const auto registry = rt::make<DelayedStorePersistence>(store);
    Purse purse;
    auto handle = registry->registerObject(purse);
    registry->persist(purse);
    registry->persistAll();
    ground.wait(0.1);
    EXPECT_EQ(purse.saves, 1);

    registry->persist(purse);
    purse.coins = 7;
    registry->commit();
    EXPECT_EQ(onDisk("purse")["d"], 7);

    purse.coins = -1;
    handle.persist();
    EXPECT_FALSE(handle.ok());
    EXPECT_EQ(store->getValue("purse")["d"], 7);

    EXPECT_THROW((void)registry->registerObject(purse), APIError);
    handle.unregister();
    EXPECT_THROW(handle.persist(), APIError);
    EXPECT_THROW(registry->persist(purse), APIError);
}

TEST(StoreInRealTime, a_change_made_during_a_write_follows_it) {
    const test::TempFolder folder;
    rt::Runtime runtime({.offScreen = true, .storageFolder = folder.path()});
    const auto store = rt::make<FileStore>();
    store->open({});
    for (int level = 1; level <= 20; ++level) {
        store->setValue("level", level);
        store->commitSoon();
        runtime.step();
    }
    for (int waited = 0; !store->isSaved() && waited < 10'000; ++waited) {
        usleep(1000);
        runtime.step();
    }
    EXPECT_EQ(StoreFiles(runtime.storage(), "").read("level").value, 20);
}
