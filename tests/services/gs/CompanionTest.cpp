// Connects to the game as the developers' tool does (see UDPCompanionService.h), with plain sockets.
#include "data/formats/Json.h"
#include "services/BuildConfig.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/companion/UDPCompanionService.h"
#include "support/Ground.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace game;
using gs::CompanionUtils::frameOf;
using rt::parseJson, rt::Value;

namespace {

// Plays the tool's side with three sockets: _datagrams receives what the game sends by UDP, _door
// listens for TCP, and _link is the connection the game opens to _door. The game dials the test
// and not the reverse, so a test calls start() first, then connect(), and only then ask() or
// tell().
struct Companion : testing::Test, test::Ground {
    Companion() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        const auto* address = reinterpret_cast<const sockaddr*>(&place);
        for (const int kind : {SOCK_DGRAM, SOCK_STREAM}) {
            // Non-blocking, because recv and accept run inside waitUntil conditions. A call that
            // blocked would stop the polling.
            const int made = ::socket(AF_INET, kind | SOCK_NONBLOCK, 0), yes = 1;
            ::setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
            // Port 0 lets the system pick a free port, which portOf() reads back later. The change
            // reaches bind because address points at place.
            place.sin_port = 0;
            EXPECT_EQ(::bind(made, address, sizeof place), 0);
            (kind == SOCK_DGRAM ? _datagrams : _door) = rt::FileDescriptor(made);
        }
        ::listen(_door.get(), 1);
    }

    // The build configuration is set before init(). A failed ASSERT_TRUE leaves only this
    // function, so the test body goes on after it.
    void start(bool asDeveloper = true) {
        Singleton::buildConfig() = asDeveloper ? BuildConfig::createNormalBuildConfig() : BuildConfig();
        Value descriptor = parseJson(R"({"version": 2, "gameId": "pier", "appVersion": "1", "osVersion": "13",
            "locale": "en", "deviceIdentifier": "otter", "store": "android",
            "config0": {"levels": {"1": 5}, "store": {"items": [1], "sale": 2}},
            "di": {"com.vantor.gs.companion.CompanionService": "com.vantor.gs.companion.UDPCompanionService"}})");
        // broadcast() sends to this same port number, so the game and the test share one port on
        // different addresses.
        descriptor.set({"companion", "port"}, portOf(_datagrams));
        bool ready = false;
        Singleton::gs().init(descriptor, [&ready](bool) { ready = true; });
        ASSERT_TRUE(waitUntil([&ready] { return ready; }));
    }

    static int portOf(const rt::FileDescriptor& socket) {
        sockaddr_in place{};
        socklen_t size = sizeof place;
        ::getsockname(socket.get(), reinterpret_cast<sockaddr*>(&place), &size);
        return ntohs(place.sin_port);
    }

    // Sends to another address of this machine, so that the game's socket receives it and not the test's.
    void broadcast(const char* message) {
        rt::UdpSocket::send("127.0.0.2", std::uint16_t(portOf(_datagrams)), frameOf(parseJson(message)));
        wait(0.3);
    }
    // Drops the four bytes that precede the JSON in a frame. A timeout leaves count at -1, which
    // gives an absent Value, so the short default suits checks for silence and a caller that
    // expects a reply passes a longer limit.
    Value answer(double atMostSeconds = 0.3) {
        char bytes[4096];
        ssize_t count = 0;
        waitUntil([&] { return (count = ::recv(_datagrams.get(), bytes, sizeof bytes, 0)) > 0; },
                  atMostSeconds);
        return count < 4 ? Value() : parseJson({bytes + 4, std::size_t(count - 4)});
    }

    void connect(const char* ip = "127.0.0.1", double atMostSeconds = 30) {
        broadcast(
            rt::toJson(
                Value::object(
                    {{"signature", "companion"}, {"id", "connect"}, {"ip", ip}, {"port", portOf(_door)}}))
                .c_str());
        waitUntil(
            [this] {
                // Each poll overwrites _link, so a second connect() lets go of the earlier
                // connection. If nothing dials in before the limit, _link stays empty, which tests
                // check for.
                _link = rt::FileDescriptor(::accept4(_door.get(), nullptr, nullptr, SOCK_NONBLOCK));
                return bool(_link);
            },
            atMostSeconds);
        // Sends at once; on the virtual clock, data that waits for an acknowledgement would come too late.
        const int yes = 1;
        ::setsockopt(_link.get(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    }
    // Returns the response, however long this machine needs to transmit it.
    std::string ask(std::string_view bytes) {
        tell(bytes);
        std::string answer;
        // Stops at the first poll that completes a message and joins the texts that the poll
        // yields. With nothing to read, recv returns -1; raising it to 0 keeps the cast from
        // turning it into a huge length. _reader holds a partly received frame until a later poll
        // brings the rest.
        waitUntil([this, &answer] {
            char received[4096];
            const ssize_t count = ::recv(_link.get(), received, sizeof received, 0);
            _reader.read({received, std::size_t(std::max<ssize_t>(count, 0))},
                         [&answer](const std::string& text) { answer += text; });
            return !answer.empty();
        });
        return answer;
    }
    // The temporary frame lives until the inner ask() has returned, so the view on it stays valid.
    std::string ask(const char* message) { return ask(std::string_view(frameOf(parseJson(message)))); }
    // MSG_NOSIGNAL matters when the game has closed the connection: without it, the write would
    // raise SIGPIPE and end the test process.
    void tell(std::string_view bytes) { ::send(_link.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL); }

    rt::FileDescriptor _datagrams, _door, _link;
    gs::SocketDataReader _reader;
};

}  // namespace

TEST_F(Companion, finds_the_game_reads_its_configuration_and_changes_it) {
    start();
    broadcast(R"({"id": "companion"})");
    EXPECT_TRUE(answer().isAbsent()) << "it was not signed";
    broadcast(R"({"id": "companion", "signature": "companion"})");
    const Value manifest = answer(30);
    EXPECT_EQ(manifest["gameId"], "pier");
    EXPECT_EQ(manifest["device"], "otter");

    connect();
    ASSERT_TRUE(_link);
    EXPECT_EQ(textOf("companionBadge"), "otter");
    // The key paths pick out parts of the configuration: "items" was not asked for and "gone" does
    // not exist, so neither appears in the reply.
    EXPECT_EQ(
        ask(R"({"id": "readConfiguration", "keyPaths": {"levels": 1, "store": {"sale": 1}, "gone": 1}})"),
        R"({"id":"configuration","config":{"levels":{"1":5},"store":{"sale":2}}})");
    // Uses tell() and watches the configuration itself, as no reply is read for an update. The
    // reset below brings back the 2 that start() supplied.
    tell(frameOf(parseJson(R"({"id": "update", "overlay": {"store": {"sale": 9}}})")));
    EXPECT_TRUE(waitUntil([] { return Singleton::gs().config()["store"]["sale"] == 9; }));
    EXPECT_EQ(ask(R"({"id": "reset", "keyPaths": {"store": {"sale": 1}}})"),
              R"({"id":"configuration","config":{"store":{"sale":2}}})");

    const std::string ping = frameOf(parseJson(R"({"id": "ping"})"));
    // One write carries an empty frame, a frame whose JSON is not an object, a whole ping and the
    // first six bytes of another, that is, its length and two bytes of JSON. Only the whole ping
    // is answered; the rest of the split one follows in the next call and earns its own pong.
    EXPECT_EQ(ask(std::string(4, '\0') + frameOf("no object") + ping + ping.substr(0, 6)),
              R"({"id":"pong"})");
    EXPECT_EQ(ask(std::string_view(ping).substr(6)), R"({"id":"pong"})");

    connect();  // replaces the first connection
    tell("\xff\xff\xff\xff");
    EXPECT_TRUE(waitUntil([this] { return !shows("companionBadge"); })) << "a frame of 4 GB";
}

TEST_F(Companion, is_no_way_in_for_players_games_nor_to_other_machines) {
    start();
    connect("10.0.0.9", 1);
    // The wait is expected to run out here, hence the limit of one second instead of thirty.
    EXPECT_FALSE(_link);

    restartRuntime();
    start(false);
    // The same signed message gets a manifest in the test above, so the silence here comes from
    // the build configuration.
    broadcast(R"({"id": "companion", "signature": "companion"})");
    EXPECT_TRUE(answer().isAbsent());
}
