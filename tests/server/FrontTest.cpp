// The server's front and its callers, in turns on one thread.
#include "server/Front.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/net/Sockets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::EndsWith, testing::IsEmpty, testing::StartsWith;

namespace {

using namespace std::chrono_literals;

struct Front : testing::Test {
    using Caller = rt::TcpConnection;

    void open(server::Front::Limits limits = {}) {
        front.emplace(core, server::listenOn("127.0.0.1", 0), limits);
    }

    Caller call(std::string_view words) {
        Caller caller("127.0.0.1", std::uint16_t(front->port()));
        caller.write(words);
        caller.exchange();
        return caller;
    }

    // Runs turns until the caller has got a response, or was dropped.
    std::string answerTo(
        Caller& caller, const std::function<void()>& meanwhile = [] {}) {
        constexpr int PATIENCE = 20'000;
        std::string heard;
        for (int i = 0; i < PATIENCE && caller.isOpen() && heard.empty(); ++i) {
            heard = caller.exchange();
            meanwhile();
            front->turn(1ms);
        }
        return heard;
    }
    std::string ask(std::string_view words) {
        Caller caller = call(words);
        return answerTo(caller);
    }
    void expectAnswers() { EXPECT_THAT(ask(TERMS), StartsWith("HTTP/1.1 200")); }

    static constexpr std::string_view TERMS = "GET /terms HTTP/1.1\r\nHost: pier\r\n\r\n";
    server::Server core{server::Database::IN_MEMORY, server::Content("package/server")};
    std::optional<server::Front> front;
};

}  // namespace

TEST_F(Front, hears_no_headers_without_end) {
    open();
    Caller endless = call("GET /terms HTTP/1.1\r\n");
    int lines = 0;
    const std::string answer = answerTo(endless, [&] {
        for (int i = 0; i < 100; ++i, ++lines) endless.write("a: b\r\n");
    });
    EXPECT_THAT(answer, StartsWith("HTTP/1.1 431"));
    EXPECT_LT(lines, 20'000);
    expectAnswers();
}

TEST_F(Front, sends_a_page_once_whatever_the_ranges) {
    open();
    std::string request = "GET /terms HTTP/1.1\r\nHost: pier\r\nRange: bytes=0-";
    for (int i = 0; i < 2700; ++i) request += ",0-";
    EXPECT_THAT(ask(request + "\r\n\r\n"), EndsWith(core.content().file("pages/terms.html").value()));
}

TEST_F(Front, answers_while_others_never_come_to_an_end) {
    const std::string head = "GET /terms HTTP/1.1\r\na: b\r\n",
                      body = "POST /gs/test/nop HTTP/1.1\r\nContent-Length: 90000\r\n\r\n" +
                             std::string(60'000, ' ');
    for (const auto& [limits, beginning] :
         {std::pair{server::Front::Limits{.callers = 8}, head}, {{.bodyBytes = 500'000}, body}}) {
        open(limits);
        std::vector<Caller> slow;
        for (int i = 0; i < 100; ++i) {
            slow.push_back(call(beginning));
            expectAnswers();
        }
        const auto isStillHeard = [](Caller& caller) { return caller.exchange(), caller.isOpen(); };
        EXPECT_LE(std::ranges::count_if(slow, isStillHeard), 8);
    }
}

TEST_F(Front, sends_a_small_answer_while_others_ask_for_far_too_much) {
    open({.callers = 100, .bodyBytes = 500'000});
    Caller ada = call(TERMS);
    std::vector<Caller> greedy;
    for (int i = 0; i < 5; ++i)
        greedy.push_back(call("GET /files/campaigns/starter.png HTTP/1.1\r\nHost: pier\r\n\r\n"));
    EXPECT_THAT(answerTo(ada), StartsWith("HTTP/1.1 200"));
}

TEST_F(Front, lets_who_plays_in_between_a_crowd_that_asks_for_much) {
    const auto post = [](std::string_view request, const std::string& device, std::string_view body) {
        return "POST /gs/test/" + std::string(request) +
               " HTTP/1.1\r\nHost: pier\r\nX-GS-DeviceId: " + device +
               "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + std::string(body);
    };
    std::string huge = R"({"s": "fb7", "u": {"padding": [0)";  // each zero takes a moment to read
    for (int i = 0; i < 400'000; ++i) huge += ",0";
    huge += "]}}";
    const std::string packed = rt::gzip(huge);
    const struct {
        const char* what;
        std::function<std::string(int caller)> request;
        int answeredBefore;
    } cases[] = {
        {"pictures", [](int) { return "GET /files/campaigns/starter.png HTTP/1.1\r\nHost: pier\r\n\r\n"; },
         50},
        {"as one player", [&](int) { return post("nop", "greedy", "{}"); }, 10},
        {"leaderboards, as many players",
         [&](int caller) { return post("aOp", std::to_string(caller), R"({"n": "ldrbd.getBoards"})"); }, 80},
        {"a friend's huge copy, as many players",
         [&](int caller) {
             return post("aOp", std::to_string(caller),
                         R"({"n": "GetFriendsMapDataOp", "p": {"friends": ["7", "7", "7", "7"]}})");
         },
         2},
        {"one player's own huge copy, on ever new devices",
         [&](int caller) {
             return post("srcv", std::to_string(caller) + "\r\nX-GS-Last-ClientId: " + rt::md5("keyhuge"),
                         "{}");
         },
         20},
        {"huge saves that were a thousand bytes on their way",
         [&](int caller) {
             return post("dsu", std::to_string(caller) + "\r\nContent-Encoding: gzip", packed);
         },
         20}};
    core.handle({"POST", "gs/test/dsu", {}, {{"x-gs-devicekey", "huge"}}, huge}, server::now());
    for (const auto& [what, request, answeredBefore] : cases) {
        open();
        std::vector<Caller> crowd;
        for (int i = 0; i < 100; ++i) crowd.push_back(call(""));
        Caller ada = call("");
        expectAnswers();  // the server has accepted all connections
        for (int i = 0; Caller & greedy : crowd) {
            greedy.write(request(i++));
            greedy.exchange();
        }
        ada.write(post("nop", "ada", "{}"));
        ada.exchange();
        EXPECT_THAT(answerTo(ada), StartsWith("HTTP/1.1 200"));
        EXPECT_LT(std::ranges::count_if(crowd, [](Caller& greedy) { return !greedy.exchange().empty(); }),
                  answeredBefore)
            << what;
    }
}

TEST_F(Front, keeps_what_was_sent_by_somebody_who_has_left) {
    open();
    const std::string note = R"({"n": "test.write", "p": {"note": "goodbye"}})";
    call("POST /gs/test/aOp HTTP/1.1\r\nHost: pier\r\nX-GS-DeviceId: ada\r\nContent-Length: " +
         std::to_string(note.size()) + "\r\n\r\n" + note);
    EXPECT_THAT(ask("GET /test/note HTTP/1.1\r\nHost: pier\r\n\r\n"), EndsWith("\"goodbye\""));
}

TEST_F(Front, sends_away_who_takes_too_long) {
    open({.toFinish = 300ms});  // the other callers never need that long, however busy the machine is
    Caller dripping = call("GET /terms HTTP/1.1\r\n");
    EXPECT_THAT(answerTo(dripping, [&] { dripping.write("a"); }), IsEmpty());
    EXPECT_FALSE(dripping.isOpen());
    expectAnswers();
}

TEST_F(Front, has_room_for_others_while_players_wait_for_news) {
    open({.waiting = 40});
    std::vector<Caller> players;
    for (int i = 0; i < 50; ++i) {
        players.push_back(call("GET /test/note HTTP/1.1\r\nHost: pier\r\n\r\n"));
        expectAnswers();
    }
    const std::string note = R"({"n": "test.write", "p": {"note": "a ship!"}})";
    EXPECT_THAT(ask("POST /gs/test/aOp HTTP/1.1\r\nHost: pier\r\nX-GS-DeviceId: ada\r\nContent-Length: " +
                    std::to_string(note.size()) + "\r\n\r\n" + note),
                StartsWith("HTTP/1.1 200"));
    EXPECT_THAT(answerTo(players.front()), EndsWith("\"none\"")) << "too many wait";
    EXPECT_THAT(answerTo(players.back()), EndsWith("\"a ship!\""));
}
