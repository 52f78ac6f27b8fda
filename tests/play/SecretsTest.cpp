// What opens a player's copy on the server, and that nobody else comes by it.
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

// Early versions had no key; nor has one that cannot keep it.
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
    player.kill();  // before the server has told him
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

// No header may hold it, so the game would stay offline without a word.
TEST_F(Secrets, written_down_by_hand_may_end_with_a_line_break) {
    folder.update();
    std::ofstream(folder / "device.key") << "her key\n";
    player.restart();
    EXPECT_EQ(HostMachine::instance().deviceKey(), "her key");
}
