// How much load the game's server can bear over real sockets. It records one player's session of some levels.
// Then crowds of players repeat it, each over their own connection and as fast as the responses come. The
// last crowds share the server with slow clients. It fails if a figure misses its limit.
//
// `server --kills 100` kills the server 100 times while players save, and checks that it has kept every save
// that it confirmed. `server --greedy 600` lets two accounts send the most expensive requests for 600
// seconds, and prints how long another player waited for a save.
#include "app/LocalServer.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Sockets.h"
#include "server/Front.h"
#include "services/gs/GS.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <csignal>
#include <curl/curl.h>
#include <deque>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <numeric>

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr Seconds WARMING_UP{1}, MEASURED{5};

// Placeholders in the recorded requests: each player of a crowd sends their own values instead.
constexpr std::string_view CLIENT_ID = "<client id>", VISIT = "<visit>";

// Plays on today's date, so that this player gets the same events from the server as the crowd.
std::vector<server::HttpRequest> playASession() {
    const std::int64_t second = std::time(nullptr);
    test::Player game({.ground = {.now = 1000 * second, .live = true}});
    game.toHub(2);
    game.winLevelsUpTo(4);
    std::vector<server::HttpRequest> session;
    const std::string id = game::Singleton::gs().clientId();
    for (const auto& heard : game.server().requests()) {
        server::HttpRequest& request = session.emplace_back(heard.request);
        request.path = rt::StringUtil::replaceAll(request.path, id, CLIENT_ID);
        for (auto& [name, value] : request.headers) value = rt::StringUtil::replaceAll(value, id, CLIENT_ID);
        if (request.path.starts_with("analytics/"))  // the server keeps equal reports only once
            request.body = rt::StringUtil::replaceAll(request.body, std::to_string(second), VISIT);
    }
    return session;
}

struct Answer {
    int status = 0;  // 0 if no response came
    std::string body;
    Seconds took{};
};

// Players who send one request after the other, each over their own connection.
class Crowd {
public:
    Crowd(std::string address, std::size_t size) : _address(std::move(address)) {
        for (std::size_t i = 0; i < size; ++i) _players.push_back({.number = i});
        curl_multi_setopt(_pool, CURLMOPT_MAXCONNECTS, long(size));
    }
    Crowd(const Crowd&) = delete;
    ~Crowd() {
        for (const Player& player : _players) curl_easy_cleanup(player.easy);
        curl_multi_cleanup(_pool);
    }

    // `next` gives a player's next request, or none if that player has finished.
    using Next = std::function<std::optional<server::HttpRequest>(std::size_t player)>;
    using Hear = std::function<void(std::size_t player, const Answer&)>;
    void play(
        const Next& next, const Hear& hear, const std::function<void()>& meanwhile = [] {}) {
        const auto goOn = [&](Player& player) {
            if (const auto request = next(player.number)) send(player, *request);
        };
        for (Player& player : _players) goOn(player);
        for (int calling = 1; calling > 0; meanwhile()) {
            curl_multi_poll(_pool, nullptr, 0, 100, nullptr);
            curl_multi_perform(_pool, &calling);
            for (int left = 0; const CURLMsg* message = curl_multi_info_read(_pool, &left);) {
                Player* player = nullptr;
                curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &player);
                take(*player, message->data.result);
                hear(player->number, player->answer);
                goOn(*player);
                calling = 1;
            }
        }
    }

private:
    struct Player {
        std::string own(std::string_view text) const {
            return rt::StringUtil::replaceAll(text, CLIENT_ID, clientId);
        }

        std::size_t number;
        std::string clientId;
        server::HttpRequest request;
        Answer answer;
        Clock::time_point sentAt;
        CURL* easy = curl_easy_init();
        curl_slist* headers = nullptr;
    };

    void send(Player& player, server::HttpRequest request) {
        constexpr long PATIENCE_MS = 10'000;
        player.request = std::move(request);
        player.answer = {};
        const auto set = [&player](CURLoption option, auto value) {
            curl_easy_setopt(player.easy, option, value);
        };
        player.headers = curl_slist_append(nullptr, "Expect:");
        for (auto [name, value] : player.request.headers) {
            if (name.starts_with("x-gs-device")) value = "player" + std::to_string(player.number);
            player.headers = curl_slist_append(player.headers, (name + ": " + player.own(value)).c_str());
        }
        std::string url = _address + player.own(player.request.path);
        for (char mark = '?'; const auto& [name, value] : player.request.query)
            url += std::exchange(mark, '&') + name + "=" + rt::urlEncode(value);

        set(CURLOPT_URL, url.c_str());
        if (player.request.method == "POST") {
            set(CURLOPT_POSTFIELDSIZE, long(player.request.body.size()));
            set(CURLOPT_POSTFIELDS, player.request.body.data());
        } else {
            set(CURLOPT_HTTPGET, 1L);
        }
        set(CURLOPT_HTTPHEADER, player.headers);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT_MS, PATIENCE_MS);
        set(CURLOPT_PRIVATE, &player);
        set(CURLOPT_WRITEDATA, &player);
        set(CURLOPT_WRITEFUNCTION, &receive);
        player.sentAt = Clock::now();
        curl_multi_add_handle(_pool, player.easy);
    }

    void take(Player& player, CURLcode result) {
        long status = 0;
        curl_easy_getinfo(player.easy, CURLINFO_RESPONSE_CODE, &status);
        player.answer.status = result == CURLE_OK ? int(status) : 0;
        player.answer.took = Clock::now() - player.sentAt;
        if (curl_header* id = nullptr;
            curl_easy_header(player.easy, "X-GS-ClientId", 0, CURLH_HEADER, -1, &id) == CURLHE_OK)
            player.clientId = id->value;
        curl_multi_remove_handle(_pool, player.easy);
        curl_slist_free_all(std::exchange(player.headers, nullptr));
    }

    static std::size_t receive(char* bytes, std::size_t, std::size_t count, void* player) {
        static_cast<Player*>(player)->answer.body.append(bytes, count);
        return count;
    }

    const std::string _address;
    std::deque<Player> _players;
    CURLM* _pool = curl_multi_init();
};

// Slow clients, who never finish their request, and connect again when they are disconnected.
class Dawdlers {
public:
    Dawdlers(std::uint16_t port, std::size_t count) : _port(port), _connections(count) {}

    void goOn() {
        if (Clock::now() < _next) return;
        _next = Clock::now() + PAUSE;
        for (auto& connection : _connections) {
            if (!connection || !connection->isOpen())
                connection.emplace("127.0.0.1", _port).write("GET /terms HTTP/1.1\r\n");
            connection->write("a: b\r\n");
            connection->exchange();
        }
    }

private:
    static constexpr std::chrono::milliseconds PAUSE{200};
    const std::uint16_t _port;
    std::vector<std::optional<rt::TcpConnection>> _connections;
    Clock::time_point _next;
};

// Adds the players of a crowd to the server's file, and returns their client ids. Call this before starting
// the LocalServer, which accepts no new players.
std::vector<std::string> makeKnown(std::size_t players, const std::string& folder) {
    server::Server core(folder + "/server.db", server::Content());
    std::vector<std::string> clientIds;
    for (std::size_t i = 0; i < players; ++i) {
        const server::HttpRequest request{
            "POST", "gs/test/nop", {}, {{"x-gs-devicekey", "player" + std::to_string(i)}}, "{}"};
        clientIds.push_back(core.handle(request, server::now()).headers["X-GS-ClientId"]);
    }
    return clientIds;
}

server::HttpRequest post(const char* path, const rt::Value& body) {
    return {"POST", path, {}, {{"x-gs-devicekey", ""}}, rt::toJson(body)};
}

// ---- how much load the server bears ----

double cpuSecondsOf(int process) {
    clockid_t clock{};
    timespec spent{};
    clock_getcpuclockid(process, &clock);
    clock_gettime(clock, &spent);
    return double(spent.tv_sec) + double(spent.tv_nsec) / 1e9;
}

double peakMegabytes(int process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word;)
        if (double kilobytes = 0; word == "VmHWM:" && status >> kilobytes) return kilobytes / 1024;
    return 0;
}

// Prints a line of figures, and returns whether they are within the limits.
bool bears(const game::LocalServer& server, std::span<const server::HttpRequest> session, std::size_t size,
           std::size_t dawdling) {
    const std::string& address = server.address();
    Crowd crowd(address, size);
    Dawdlers dawdlers(std::uint16_t(std::stoi(address.substr(address.rfind(':') + 1))), dawdling);
    std::vector<std::size_t> sent(size);
    std::vector<double> milliseconds;
    int answered = 0, unanswered = 0;

    const Clock::time_point start = Clock::now();
    const double cpuBefore = cpuSecondsOf(server.processId());
    const auto next = [&](std::size_t player) -> std::optional<server::HttpRequest> {
        if (Clock::now() - start > WARMING_UP + MEASURED) return {};
        const std::size_t visit = sent[player] / session.size() * size + player;
        server::HttpRequest request = session[sent[player]++ % session.size()];
        request.body = rt::StringUtil::replaceAll(request.body, VISIT, std::to_string(visit));
        return request;
    };
    const auto hear = [&](std::size_t, const Answer& answer) {
        ++(answer.status == 200 ? answered : unanswered);
        if (Clock::now() - start > WARMING_UP) milliseconds.push_back(1000 * answer.took.count());
    };
    crowd.play(next, hear, [&] { dawdlers.goOn(); });

    std::ranges::sort(milliseconds);
    const double aSecond = double(milliseconds.size()) / MEASURED.count(),
                 slowest = milliseconds[milliseconds.size() * 99 / 100],
                 cpu = 1000 * (cpuSecondsOf(server.processId()) - cpuBefore) / answered;
    std::printf("%7zu  %8zu  %8.0f  %11.1f  %9.2f  %10d\n", size, dawdling, aSecond, slowest, cpu,
                unanswered);
    std::fflush(stdout);
    return unanswered == 0 && (size == 1 || aSecond > 3000) && (size > 50 || slowest < 50);
}

constexpr std::size_t MOST_PLAYERS = 500;

bool bearsThemAll(const std::string& package) {
    const std::vector<server::HttpRequest> session = playASession();
    const test::TempFolder data;
    makeKnown(MOST_PLAYERS, data.path());
    const game::LocalServer server(data.path(), package);
    std::puts("                   requests  99 % take,  the CPU's,        none\n"
              "players  dawdling  a second         ms   ms each  unanswered");
    bool isWithinLimits = bears(server, session, 1, 0);
    for (const std::size_t dawdling : {0, 200})
        for (const std::size_t players : {std::size_t(50), MOST_PLAYERS})
            isWithinLimits &= bears(server, session, players, dawdling);
    const double megabytes = peakMegabytes(server.processId());
    std::printf("its most memory: %.0f MB (< 100)\n", megabytes);
    return isWithinLimits && megabytes < 100;
}

// ---- which saves a killed server keeps ----

bool keepsWhatItConfirmed(const std::string& package, int kills) {
    constexpr std::size_t PLAYERS = 50;
    const test::TempFolder data;
    std::vector<int> saved(PLAYERS), confirmed(PLAYERS);
    rt::Random chance;
    int lost = 0;
    makeKnown(PLAYERS, data.path());
    for (int killed = 0; killed <= kills; ++killed) {
        const game::LocalServer server(data.path(), package);
        std::vector<int> asked(PLAYERS);
        Crowd(server.address(), PLAYERS)
            .play(
                [&](std::size_t player) {
                    return asked[player]++ ? std::nullopt
                                           : std::optional(post("gs/test/srcv", rt::Value::object()));
                },
                [&](std::size_t player, const Answer& answer) {
                    const rt::Value reply = rt::tryParseJson(answer.body).value_or(rt::Value());
                    lost += reply["u"]["saved"].toInt() < confirmed[player];
                });
        if (killed == kills) break;

        int untilKill = chance.below(1000);
        Crowd(server.address(), PLAYERS)
            .play(
                [&](std::size_t player) -> std::optional<server::HttpRequest> {
                    if (untilKill < 0) return {};
                    return post("gs/test/dsu", rt::Value().set({"u", "saved"}, ++saved[player]));
                },
                [&](std::size_t player, const Answer& answer) {
                    if (answer.status == 200) confirmed[player] = saved[player];
                    if (untilKill-- == 0) kill(server.processId(), SIGKILL);
                });
    }
    std::printf("%d saves, %d kills, %d lost\n", std::accumulate(saved.begin(), saved.end(), 0), kills, lost);
    return lost == 0;
}

// ---- greedy accounts ----

// There are 1,300 players on each leaderboard. One greedy account requests all leaderboards over 400
// connections, and another sends a new social id with each save.
bool servesOthersMeanwhile(const std::string& package, Seconds length) {
    constexpr std::size_t ACCOUNTS = 1300, ASKING = 400, CONNECTING = 4;
    constexpr double LONGEST_WAIT_MS = 1000, MOST_ON_DISK_MB = 100;
    const test::TempFolder data;
    const std::vector<std::string> clientIds = makeKnown(ACCOUNTS, data.path());
    const game::LocalServer server(data.path(), package);
    const auto operation = [](const char* name, const rt::Value& params) {
        return post("gs/test/aOp", rt::Value::object({{"n", name}, {"p", params}}));
    };

    rt::Value boards;
    std::vector<int> asked(ACCOUNTS);
    Crowd(server.address(), ACCOUNTS)
        .play(
            [&](std::size_t player) -> std::optional<server::HttpRequest> {
                if (++asked[player] == 1) return operation("ldrbd.getBoards", rt::Value::object());
                if (asked[player] > 2) return {};
                return operation("ldrbd.update",
                                 rt::Value::object({{"leaderboardsIds", boards}, {"score", player + 1}}));
            },
            [&](std::size_t, const Answer& answer) {
                const rt::Value reply = rt::tryParseJson(answer.body).value_or(rt::Value());
                if (boards.empty())
                    for (const auto& [id, board] : reply["r"]["r"]["leaderboards"].members()) boards.add(id);
            });

    std::vector<double> milliseconds;
    int saves = 0, refused = 0, greed = 0;
    const Clock::time_point start = Clock::now();
    Crowd(server.address(), 1 + ASKING + CONNECTING)
        .play(
            [&](std::size_t player) -> std::optional<server::HttpRequest> {
                if (Clock::now() - start > length) return {};
                if (player == 0) return post("gs/test/dsu", rt::Value().set({"u", "saved"}, ++saves));
                const bool asks = player <= ASKING;
                server::HttpRequest request =
                    asks ? operation("ldrbd.fetchTop", rt::Value::object({{"leaderboardsIds", boards}}))
                         : post("gs/test/dsu", rt::Value::object({{"s", "fb" + std::to_string(++greed)}}));
                request.headers = {{"x-gs-clientid", clientIds[asks ? 1 : 2]}};
                return request;
            },
            [&](std::size_t player, const Answer& answer) {
                if (player > 0) return;
                refused += answer.status != 200;
                milliseconds.push_back(1000 * answer.took.count());
            });

    std::ranges::sort(milliseconds);
    double megabytes = 0;
    for (const auto& file : std::filesystem::directory_iterator(data.path()))
        megabytes += double(file.file_size()) / 1e6;
    std::printf("%d saves, %d refused; half took %.0f ms, the slowest %.0f (< %.0f); %.0f MB on disk\n",
                saves, refused, milliseconds[milliseconds.size() / 2], milliseconds.back(), LONGEST_WAIT_MS,
                megabytes);
    return refused == 0 && milliseconds.back() < LONGEST_WAIT_MS && megabytes < MOST_ON_DISK_MB;
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest();
    const std::string package = rt::folderNearProgram("package");
    const std::string_view option = argc == 3 ? argv[1] : "";
    const bool isWell = option == "--kills"    ? keepsWhatItConfirmed(package, std::atoi(argv[2]))
                        : option == "--greedy" ? servesOthersMeanwhile(package, Seconds(std::atoi(argv[2])))
                                               : bearsThemAll(package);
    return !isWell || testing::Test::HasFailure();
}
