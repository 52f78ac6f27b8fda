// The program itself, over a real socket.
#include "app/LocalServer.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "server/Server.h"
#include "support/Ground.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Program : testing::Test {
    void start() { child.emplace(data.path(), ground.runtime().options().packageFolder); }
    void drawKey(const char* key) const { std::ofstream(data / "device.key") << key; }

    rt::HttpResponse ask(const std::string& path, std::optional<std::string> body = {},
                         const char* encoding = "identity", const char* key = "hers") {
        std::optional<rt::HttpResponse> answer;
        const auto probe = rt::make<test::Probe>();
        probe
            ->request({.url = child->address() + path,
                       .body = body,
                       .headers = {{"X-GS-DeviceKey", key}, {"Content-Encoding", encoding}}})
            .then([&](const rt::HttpResponse& response) { answer = response; });
        while (!answer) ground.runtime().step();
        return *answer;
    }

    static bool obeys(const std::string& words) {
        const std::string line = "'" + rt::folderNearProgram("server") + "/hollowmere-server' " + words;
        return std::system(line.c_str()) == 0;
    }

    test::Ground ground;
    test::TempFolder data;
    std::optional<game::LocalServer> child;
};

}  // namespace

TEST_F(Program, keeps_what_it_confirmed_although_it_is_killed) {
    drawKey("hers");
    start();
    const rt::HttpResponse stored = ask("gs/test/dsu", rt::gzip(R"({"u": {"maxLevel": 9}})"), "gzip");
    ASSERT_EQ(stored.status, 200) << stored.error;
    EXPECT_EQ(stored.header("x-gs-clientid").size(), 32);

    start();
    EXPECT_EQ(rt::parseJson(ask("gs/test/srcv", "{}").body)["u"]["maxLevel"], 9);
}

TEST_F(Program, refuses_too_much_and_what_lies_outside_and_goes_on) {
    drawKey("hers");
    start();
    const std::string huge(2 << 20, ' ');
    EXPECT_EQ(ask("gs/test/nop", huge).status, 413);
    EXPECT_EQ(ask("gs/test/nop", rt::gzip(huge), "gzip").status, 413);
    EXPECT_EQ(ask("gs/test/nop", "no gzip", "gzip").status, 400);
    EXPECT_EQ(ask("files/..%2f..%2fapp.json").status, 400);
    EXPECT_EQ(ask("terms").status, 200);
}

TEST_F(Program, lets_no_other_user_of_the_machine_read_its_file) {
    using std::filesystem::perms;
    for (const char* folder : {"made by the server", "left open by an early version"}) {
        start();
        ask("terms");
        int files = 0;
        for (const auto& file : std::filesystem::directory_iterator(data.path())) {
            EXPECT_EQ(file.status().permissions() & (perms::group_all | perms::others_all), perms::none)
                << folder << file.path();
            std::filesystem::permissions(file, perms(0644));
            ++files;
        }
        EXPECT_EQ(files, 3);
    }
}

TEST_F(Program, begins_no_player_for_another_user_of_the_machine) {
    start();
    EXPECT_EQ(ask("gs/test/nop", "{}").status, 403);
    drawKey("hers");  // as the game does once its server runs
    EXPECT_EQ(ask("gs/test/nop", "{}", "identity", "his").status, 403);
    EXPECT_EQ(ask("gs/test/nop", "{}", "identity", "").status, 403);
    EXPECT_EQ(ask("gs/test/nop", "{}").status, 200);

    drawKey("another");  // the old key was lost, and with it her save
    EXPECT_EQ(ask("gs/test/nop", "{}", "identity", "another").status, 200);
    EXPECT_EQ(ask("gs/test/nop", "{}").status, 200);
}

// The program refuses a folder that belongs to another user, who could read it. Root only gets a warning.
TEST_F(Program, says_whose_the_folder_is_that_it_was_given) {
    const bool isRoot = geteuid() == 0;
    if (isRoot) {
        ASSERT_EQ(chown(data.path().c_str(), 1, 1), 0);
    }
    EXPECT_TRUE(obeys("--data '" + (isRoot ? data.path() : "/") + "' players 2>&1 | grep -q 'belongs to'"));
}

TEST_F(Program, finds_no_players_where_no_server_has_been) {
    EXPECT_FALSE(obeys("--data '" + data / "elsewhere" + "' players"));
    EXPECT_FALSE(std::filesystem::exists(data / "elsewhere"));
}

TEST_F(Program, leaves_a_damaged_file_in_its_place_when_it_is_only_asked_something) {
    std::ofstream(data / "server.db") << std::string(5000, 'x');
    EXPECT_FALSE(obeys("--data '" + data.path() + "' players"));
    EXPECT_FALSE(std::filesystem::exists(data / "server.db.damaged"));
}

TEST_F(Program, keeps_a_file_that_was_taken_from_a_running_server) {
    const test::TempFolder former;
    const auto save = [](int level) {
        return R"({"u": {"a": ")" + std::string(std::size_t(10'000 * level), 'a') + R"("}})";
    };
    const auto saveAll = [&](server::Server& core, int level) {
        for (int player = 0; player < 40; ++player)
            core.handle(
                {"POST", "gs/test/dsu", {}, {{"x-gs-devicekey", std::to_string(player)}}, save(level)}, 0);
    };
    {
        server::Server past(former / "server.db", server::Content());
        saveAll(past, 1);
    }
    server::Server core(former / "server.db", server::Content());
    saveAll(core, 2);
    std::filesystem::rename(former / "server.db", data / "server.db");
    start();
    const auto askFor = [&](int player, const char* path, const std::string& body) {
        return ask(path, body, "identity", std::to_string(player).c_str()).body;
    };
    for (int player = 0; player < 20; ++player) askFor(player, "gs/test/dsu", save(3));
    saveAll(core, 4);
    start();
    for (int player = 0; player < 40; ++player)
        EXPECT_EQ(rt::parseJson(askFor(player, "gs/test/srcv", "{}"))["u"]["a"].toString().size(),
                  player < 20 ? 30'000 : 10'000)
            << player;
}

TEST_F(Program, ends_when_the_game_is_killed) {
    prctl(PR_SET_CHILD_SUBREAPER, 1);
    int report[2];
    ASSERT_EQ(pipe(report), 0);
    if (fork() == 0) {
        start();
        const int id = child->processId();
        if (write(report[1], &id, sizeof id) > 0) raise(SIGKILL);
    }
    int id = -1, status = -1;
    ASSERT_GT(read(report[0], &id, sizeof id), 0);
    wait(nullptr);
    EXPECT_EQ(waitpid(id, &status, 0), id);
    EXPECT_EQ(status, 0);
    prctl(PR_SET_CHILD_SUBREAPER, 0);
}

TEST_F(Program, takes_the_day_of_the_calendar_and_the_hidden_events_from_its_command_line) {
    start();
    ask("terms");
    const auto runs = [this](const std::string& options, const std::string& theme) {
        return obeys("--data '" + data.path() + "' " + options + " calendar 2>&1 | grep -q '^now  " + theme +
                     "_'");
    };
    EXPECT_TRUE(runs("--day 3", "streak"));
    EXPECT_FALSE(runs("--day 4", "streak"));
    EXPECT_FALSE(runs("--day 3", "post"));
    EXPECT_TRUE(runs("--all-events --day 3", "post"));
}
