// The keys that give access to a player's copy on the server, and how they are kept from others.
#include "data/formats/Json.h"
#include "services/device/HostMachine.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/gs/social/DisplayManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/SignIn.h"
#include "support/TestServer.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using namespace game;
using rt::Value;

namespace {

// A storage folder without a key, like those of early versions. A directory is in the way of the key's file
// until `update` removes it.
struct EarlyFolder : test::TempFolder {
    EarlyFolder() { std::filesystem::create_directories(*this / "device.key/in the way"); }
    void update() const { std::filesystem::remove_all(*this / "device.key"); }
};

struct Secrets : testing::Test {
    static std::string clientId() { return Singleton::gs().clientId(); }
    int answerFor(const std::string& id) {
        return player.server().handle({"POST", "gs/test/srcv", {}, {{"x-gs-clientid", id}}, "{}"}).status;
    }
    Value copyOf(const std::string& name) { return rt::parseJson(player.server().command("state " + name)); }
    bool hasAnotherIdThan(const std::string& id) {
        return player.waitUntil([&] { return !clientId().empty() && clientId() != id; }, 100);
    }

    const EarlyFolder folder;
    test::Player player{test::GameOptions{.ground = {.storageFolder = folder.path()}}};
};

}  // namespace

TEST_F(Secrets, an_early_id_is_replaced_once_the_server_is_there_and_the_player_keeps_all_he_has) {
    player.toHub(3);
    test::signIn(player);
    const std::string early = clientId(), known = gs::playerAlias(), account = Singleton::gs().socialId();
    const int coins = player.coins();
    ASSERT_EQ(answerFor(early), 200);

    folder.update();
    player.server().down();
    player.restart();
    player.pressPlay();
    player.winLevelsUpTo(3);
    EXPECT_EQ(clientId(), early);

    player.server().up();
    for (const char* name : {"srcv", "dsu", "aOp"}) player.server().trouble(name, test::AnswerLost{}, 3);
    player.kill();  // the game has not received its new id yet
    player.toTitle();
    player.wait(1);
    player.kill();
    player.toTitle();
    ASSERT_TRUE(hasAnotherIdThan(early));
    EXPECT_EQ(answerFor(early), 403);
    EXPECT_EQ(answerFor(clientId()), 200);

    EXPECT_EQ(gs::playerAlias(), known);
    EXPECT_EQ(Singleton::gs().socialId(), account);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 4);
    EXPECT_GE(player.coins(), coins);
    EXPECT_TRUE(player.waitUntil([&] { return copyOf(known) == Singleton::gs().state(); }, 100));
    EXPECT_EQ(copyOf(account), copyOf(known));
}

TEST_F(Secrets, who_has_lost_his_save_as_well_gets_it_back_from_the_server) {
    player.toHub(3);
    player.wait(3);
    const std::string early = clientId();
    folder.update();
    player.kill();
    std::filesystem::remove_all(folder / "store");
    player.restart();
    player.toTitle();
    ASSERT_TRUE(hasAnotherIdThan(early));
    player.pressPlay();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3);
    EXPECT_EQ(answerFor(early), 403);
}

TEST_F(Secrets, stand_in_no_report_of_the_game) {
    player.toHub(3);
    test::signIn(player);
    const std::string reports = player.server().command("analytics") + player.server().command("log");
    for (const std::string& reported :
         {std::string("SESSION_DATA"), std::string("SOCIAL_CONNECT"), gs::playerAlias()})
        EXPECT_THAT(reports, testing::HasSubstr(reported));
    EXPECT_THAT(reports, testing::Not(testing::HasSubstr(clientId())));
}

// A line break in the key once damaged the header of each request, and the game stayed offline without a
// message.
TEST_F(Secrets, that_are_damaged_are_drawn_anew_and_the_player_stays_who_he_is) {
    folder.update();
    player.restart();
    player.toHub(3);
    const std::string known = gs::playerAlias(), key = HostMachine::instance().deviceKey();
    const auto write = [this](const char* file, const std::string& text) {
        std::ofstream(folder / file) << text;
    };

    write("device.key", key + "\n");  // some editors add a line break
    player.restart();
    EXPECT_EQ(HostMachine::instance().deviceKey(), key);

    for (const char* file : {"device.key", "device.id"}) write(file, "her\nkey");
    player.restart();
    player.toTitle();
    ASSERT_TRUE(player.waitUntil([&] { return answerFor(clientId()) == 200; }, 100));
    player.pressPlay();
    player.winLevelsUpTo(3);
    EXPECT_EQ(gs::playerAlias(), known);
    EXPECT_TRUE(player.waitUntil([&] { return copyOf(known)["maxLevel"] == 4; }, 100));
}

TEST_F(Secrets, are_closed_to_other_users_of_the_machine_also_where_an_early_version_left_them_open) {
    namespace fs = std::filesystem;
    folder.update();
    player.restart();
    player.toHub(3);
    player.wait(3);
    for (const auto& entry : fs::recursive_directory_iterator(folder.path()))
        fs::permissions(entry, fs::perms(entry.is_directory() ? 0755 : 0644));
    player.restart();
    player.toTitle();
    player.wait(3);

    constexpr fs::perms OTHERS = fs::perms::group_all | fs::perms::others_all;
    for (fs::recursive_directory_iterator entry(folder.path()), end; entry != end; ++entry) {
        const bool isOpen = (entry->status().permissions() & OTHERS) != fs::perms::none;
        if (!isOpen) entry.disable_recursion_pending();
        EXPECT_FALSE(isOpen && entry->is_regular_file()) << entry->path();
    }
}
