// Starts the program as a player does, with the real clock and its own server. Only the window is invisible.
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "server/Server.h"
#include "support/TempFolder.h"

#include <csignal>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

pid_t startTheGame(const std::string& storageFolder) {
    const std::string program = rt::folderNearProgram("server") + "/../hollowmere";
    const pid_t process = fork();
    if (process != 0) return process;
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("ASAN_OPTIONS", "detect_leaks=0", 1);  // ignores the graphics driver's leaks
    execl(program.c_str(), program.c_str(), "--storage", storageFolder.c_str(), nullptr);
    _exit(EXIT_FAILURE);
}

// Returns the server's copy of the only player's state, or an absent value if the game has not sent it yet.
rt::Value copyOnServer(const std::string& storageFolder) {
    server::Server server(storageFolder + "/server.db",
                          server::Content(rt::folderNearProgram("package") + "/server"));
    const auto answer = [&server](std::vector<std::string> words) {
        return rt::tryParseJson(server.command(words, 0)).value_or(rt::Value());
    };
    const rt::Value players = answer({"players"});
    return players.empty() ? rt::Value() : answer({"state", players.members()[0].key});
}

pid_t serverOf(pid_t game) {
    const std::string id = std::to_string(game);
    pid_t server = 0;
    std::ifstream("/proc/" + id + "/task/" + id + "/children") >> server;
    return server;
}

}  // namespace

TEST(Program, starts_its_server_again_copies_its_save_there_and_ends_when_it_is_told_to) {
    const test::TempFolder folder;
    const pid_t game = startTheGame(folder.path());
    int status = 0;
    const auto waitFor = [&](const std::function<bool()>& condition) {
        while (!condition() && waitpid(game, &status, WNOHANG) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return condition();
    };
    ASSERT_TRUE(waitFor([&] { return serverOf(game) > 0; })) << "it has ended by itself: " << status;
    const pid_t first = serverOf(game);
    kill(first, SIGKILL);  // before the game has sent anything to it
    ASSERT_TRUE(waitFor([&] { return copyOnServer(folder.path())["maxLevel"] == 1; })) << status;
    EXPECT_NE(serverOf(game), first);
    kill(game, SIGTERM);
    ASSERT_EQ(waitpid(game, &status, 0), game);
    EXPECT_EQ(status, 0);
}

// The game refuses a folder that belongs to another user, who could read everything in it. Root only gets a
// warning. Here root's game ends all the same, because the folder is locked.
TEST(Program, says_whose_the_folder_is_that_it_was_given) {
    const test::TempFolder folder;
    const rt::FolderLock somebodyElse(folder.path());
    const bool isRoot = geteuid() == 0;
    if (isRoot) {
        ASSERT_EQ(chown(folder.path().c_str(), 1, 1), 0);
    }
    const std::string line = "SDL_VIDEODRIVER=offscreen '" + rt::folderNearProgram("server") +
                             "/../hollowmere' --storage '" + (isRoot ? folder.path() : "/") +
                             "' 2>&1 | grep 'belongs to'";
    EXPECT_EQ(std::system(line.c_str()), 0);
}

TEST(Program, plays_off_screen_in_no_folder_where_the_game_is_open) {
    const test::TempFolder folder, pictures;
    const rt::FolderLock somebodyElse(folder.path());
    const std::string line = "'" + rt::folderNearProgram("server") + "/../hollowmere' --showcase '" +
                             pictures.path() + "' --storage '" + folder.path() +
                             "' 2>&1 | grep 'running already'";
    EXPECT_EQ(std::system(line.c_str()), 0);
}
