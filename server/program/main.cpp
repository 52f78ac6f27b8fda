// Puts the server on a socket. Started by the game, it gets the socket from it and ends when its input does.
#include "server/Server.h"
#include "server/services/Calendar.h"

#include <csignal>
#include <filesystem>
#include <httplib.h>
#include <iostream>

namespace {

namespace fs = std::filesystem;
using server::Milliseconds;

constexpr const char* USAGE = R"(usage: hollowmere-server --data FOLDER [option]... [command]

  --data FOLDER     keeps server.db there
  --port N          to listen on (8642)
  --listen ADDRESS  likewise (127.0.0.1). Games speak plain http only to their own machine
  --content FOLDER  else package/server, beside this program or above it
  --day N           today is day N of the calendar's 14
  --all-events      also sends the events to which nothing in the game leads

With a command it does that and ends, also while another serves the same folder:
  players                 who has been here, by their aliases
  state PLAYER            the copy of that player's state
  config DOCUMENT JSON    changes that document in every game; {} takes it back
  gift PLAYER coins 50    puts that into the player's inbox; `gift` alone lists what else there is
  push PLAYER TYPE JSON   sends that game an event
  played PLAYER GAME JSON that player's state in another of our games
  code ADDRESS            what the mail to that address would have said
  calendar                the events of today and the fortnight after it
  log                     what the games have reported
)";

constexpr int WORKERS = 32;

Milliseconds now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int utcOffsetMinutes() {
    const std::time_t time = now() / 1000;
    std::tm local{};
    return localtime_r(&time, &local) ? int(local.tm_gmtoff / 60) : 0;
}

server::HttpRequest translated(const httplib::Request& given) {
    server::HttpRequest request{.method = given.method,
                                .path = given.path.substr(given.path.starts_with('/'))};
    request.query.insert(given.params.begin(), given.params.end());
    for (const auto& [name, value] : given.headers) {
        std::string lower = name;
        for (char& letter : lower) letter = char(std::tolower(static_cast<unsigned char>(letter)));
        if (lower != "content-encoding") request.headers[lower] = value;  // the library inflates
    }
    return request;
}

class Listener : public httplib::Server {
public:
    explicit Listener(server::Server& core) : _core(core) {
        new_task_queue = [] { return new httplib::ThreadPool(WORKERS); };
        set_keep_alive_max_count(1);  // an idle connection would hold a worker
        set_tcp_nodelay(true);
        set_socket_options([](socket_t socket) {
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        Get(ANY_PATH,
            [this](const auto& request, auto& response) { reply(answer(translated(request)), response); });
        const HandlerWithContentReader withBody = [this](const auto& request, auto& response,
                                                         const auto& reader) {
            reply(receive(request, reader), response);
        };
        Post(ANY_PATH, withBody).Put(ANY_PATH, withBody).Patch(ANY_PATH, withBody).Delete(ANY_PATH, withBody);
    }

    void adopt(socket_t listening) { svr_sock_ = listening; }

private:
    static constexpr const char* ANY_PATH = "[^]*";

    server::Response receive(const httplib::Request& given, const httplib::ContentReader& reader) {
        if (given.is_multipart_form_data()) return server::Response::error(415, "no multipart forms");
        server::HttpRequest request = translated(given);
        std::size_t size = 0;
        // Some more is read and dropped, so that a sender who is still writing hears why.
        const bool isWhole = reader([&](const char* bytes, std::size_t count) {
            if ((size += count) <= server::LARGEST_BODY) request.body.append(bytes, count);
            return size <= 8 * server::LARGEST_BODY;
        });
        if (size > server::LARGEST_BODY) return server::Response::error(413, "the body is too large");
        return isWhole ? answer(std::move(request)) : server::Response::error(400, "the body cannot be read");
    }

    // A long poll is asked again after every other request, and every second.
    server::Response answer(server::HttpRequest request) {
        std::unique_lock lock(_door);
        for (const Milliseconds start = now();; request.waited = now() - start) {
            server::Response response = _core.handle(request, now());
            if (!response.later) {
                _news.notify_all();
                return response;
            }
            _news.wait_for(lock, std::chrono::seconds(1));
        }
    }

    static void reply(const server::Response& ours, httplib::Response& theirs) {
        theirs.status = ours.status;
        theirs.set_content(ours.body, ours.contentType);
        for (const auto& [name, value] : ours.headers) theirs.set_header(name, value);
    }

    server::Server& _core;
    std::mutex _door;
    std::condition_variable _news;
};

std::string packedContent() {
    for (fs::path folder = fs::read_symlink("/proc/self/exe"); folder.has_relative_path();) {
        folder = folder.parent_path();
        if (fs::is_directory(folder / "package/server")) return folder / "package/server";
    }
    return {};
}

// Also after the game was killed. What has been committed is on the disk, so nothing needs tidying.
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
    server::Calendar::Settings calendar{.utcOffsetMinutes = utcOffsetMinutes()};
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

    fs::create_directories(options["--data"]);
    server::Server core(options["--data"] + "/server.db", server::Content(options["--content"]));
    calendar.applyTo(core.content());
    if (!words.empty()) {
        std::cout << core.command(words, now()) << "\n";
        return EXIT_SUCCESS;
    }

    Listener listener(core);
    const std::string address = options["--listen"] + ":" + std::to_string(port);
    if (isChild)
        listener.adopt(std::stoi(options["--socket"]));
    else if (listener.bind_to_port(options["--listen"], port))
        std::cout << "Games find this server with: ./play --server http://" << address << "/" << std::endl;
    else
        throw std::runtime_error("cannot listen on " + address);
    return listener.listen_after_bind() ? EXIT_SUCCESS : EXIT_FAILURE;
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
