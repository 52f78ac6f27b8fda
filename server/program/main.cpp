// Puts the server on a socket. If the game starts it, it gets the socket from the game, and ends when its
// input is closed.
#include "data/OwnFiles.h"
#include "server/Front.h"
#include "server/Service.h"
#include "server/services/Calendar.h"

#include <csignal>
#include <filesystem>
#include <iostream>
#include <malloc.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using server::Milliseconds, server::now;

constexpr const char* USAGE = R"(usage: hollowmere-server --data FOLDER [option]... [command]

  --data FOLDER     where server.db is kept
  --port N          port to listen on (8642)
  --listen ADDRESS  address to listen on (127.0.0.1). Games use plain http only on their own machine
  --content FOLDER  by default package/server, in the folder of this program or one above it
  --day N           makes today day N of the calendar's 14
  --all-events      also sends Firefly Jar and Morning Post, to which no button of the game leads

With a command it carries that out and exits. A server may be running on the same folder meanwhile:
  players                 lists the players by their aliases
  state PLAYER            the copy of that player's state
  config                  the current changes of the games' configuration
  config DOCUMENT JSON    changes that document in every game; {} undoes its changes
  letters PLAYER          what waits in that player's inbox, and what the player has sent
  gift PLAYER coins 50    puts that into the player's inbox; `gift` alone lists what can be given
  push PLAYER TYPE JSON   sends that game an event
  played PLAYER GAME JSON sets that player's state in another of our games
  code ADDRESS            the code that would have been mailed to that address
  calendar                the events of today and of the following fortnight
  log                     the games' reports of errors, and of everything that players were given
  analytics               the games' reports of levels won, popups seen and goods received
)";

// Each caller takes a file descriptor, and the usual limit is lower than the number of callers.
void allowManyFiles() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

std::string packedContent() {
    for (fs::path folder = fs::read_symlink("/proc/self/exe"); folder.has_relative_path();) {
        folder = folder.parent_path();
        if (fs::is_directory(folder / "package/server")) return folder / "package/server";
    }
    return {};
}

// Ends the server when its input is closed, which also happens if the game is killed. What has been committed
// is on the disk, so nothing needs tidying.
void endWithInput() {
    std::thread([] {
        for (char byte = 0; read(STDIN_FILENO, &byte, 1) > 0;) {
        }
        _exit(EXIT_SUCCESS);
    }).detach();
}

int run(std::span<const std::string> words) {
    std::map<std::string, std::string> options{
        {"--data", ""}, {"--port", "8642"}, {"--listen", "127.0.0.1"}, {"--content", packedContent()},
        {"--day", ""},  {"--socket", ""}};
    server::Calendar::Settings calendar{.isInLocalTime = true};
    for (; !words.empty() && words[0].starts_with("--"); words = words.subspan(1)) {
        if (words[0] == "--all-events") {
            calendar.allEvents = true;
            continue;
        }
        if (!options.contains(words[0]) || words.size() < 2) throw std::invalid_argument(USAGE);
        options[words[0]] = words[1];
        words = words.subspan(1);
    }
    if (!options["--day"].empty()) calendar.makeToday(rt::Value(options["--day"]).toInt(), now());
    const int port = rt::Value(options["--port"]).toInt();
    if (options["--data"].empty() || port < 1 || port > 65535) throw std::invalid_argument(USAGE);
    const bool isChild = !options["--socket"].empty();
    if (isChild) endWithInput();

    const std::string folder = options["--data"], file = folder + "/server.db",
                      ownersKey = folder + "/device.key";
    umask(S_IRWXG | S_IRWXO);  // the file will contain the client ids, which are secret
    if (words.empty()) fs::create_directories(folder);
    rt::requireOwnFiles({folder, file, file + "-wal", file + "-shm", ownersKey});
    if (!words.empty() && !fs::exists(file))
        throw std::invalid_argument("there is no " + file + ". Which folder does the server use?");
    server::Server core(file, server::Content(options["--content"]),
                        words.empty() ? server::IfDamaged::BeginAnew : server::IfDamaged::Refuse);
    if (isChild) core.content().setDocument(server::OWNERS_KEY, ownersKey);
    calendar.applyTo(core.content());
    if (!words.empty()) {
        std::cout << core.command(words, now()) << "\n";
        return EXIT_SUCCESS;
    }

    allowManyFiles();
    mallopt(M_TOP_PAD, 32 << 20);  // keeps freed memory: getting it again can take longer than a request
    const std::string& host = options["--listen"];
    server::Front front(core, isChild ? std::stoi(options["--socket"]) : server::listenOn(host, port));
    if (!isChild)
        std::cout << "Games find this server with: ./play --server http://" << host << ":" << port << "/"
                  << std::endl;
    for (;;) front.turn(std::chrono::minutes(1));
}

}  // namespace

int main(int argc, char** argv) {
    std::signal(SIGPIPE, SIG_IGN);
    const std::vector<std::string> words(argv + 1, argv + argc);
    if (std::ranges::count(words, "--help")) {
        std::cout << USAGE;
        return EXIT_SUCCESS;
    }
    try {
        return run(words);
    } catch (const std::exception& error) {
        std::cerr << "hollowmere-server: " << error.what() << "\n";
        return EXIT_FAILURE;
    }
}
