/*
 * Sends real HTTP requests to a small server on the same machine and checks what comes back. The
 * server echoes a request's body, answers 404 for one path and stays silent for another. Requests
 * belong to the probe, and their answers arrive while the ground waits, so a test has to keep it
 * running until the answer is there.
 */
#include "runtime/net/Http.h"
#include "support/Ground.h"
#include "support/LoopbackServer.h"

#include <gmock/gmock.h>

using namespace rt;
using test::LoopbackServer;
using testing::HasSubstr;

namespace {

std::string echoBody(const std::string& request) {
    if (request.starts_with("GET /silent")) return {};
    if (request.starts_with("GET /missing")) return LoopbackServer::response(404, "no such page");
    return LoopbackServer::response(200, request.substr(request.find("\r\n\r\n") + 4),
                                    "X-Flavour: lemon\r\n");
}

struct HttpRequests : testing::Test {
    HttpResponse fetch(HttpRequest request) {
        std::optional<HttpResponse> answer;
        player->request(std::move(request)).then([&](const HttpResponse& response) { answer = response; });
        // An answer given inside request() would come before the caller has finished setting up,
        // so it may only arrive during the wait below.
        EXPECT_FALSE(answer) << "answered before the caller was ready";
        EXPECT_TRUE(ground.waitUntil([&] { return answer.has_value(); }, 120));
        return answer.value_or(HttpResponse{});
    }

    // Members are destroyed in reverse order, so the server outlives both the probe that owns the
    // requests and the runtime.
    LoopbackServer server{echoBody};
    test::Ground ground;
    Ref<test::Probe> player = make<test::Probe>();
};

}  // namespace

TEST_F(HttpRequests, bytes_and_headers_travel_both_ways) {
    // The length is given because the text holds a zero byte, where a plain C string would end.
    // The nine bytes must survive unchanged.
    const std::string bytes("juice\0\xff\r\n", 9);
    const HttpResponse response =
        fetch({.url = server.address() + "/echo", .body = bytes, .headers = {{"X-Player", "Orlo"}}});

    EXPECT_TRUE(response.ok());
    EXPECT_EQ(response.body, bytes);
    EXPECT_EQ(response.header("x-flavour"), "lemon");
    EXPECT_THAT(server.requests().at(0),
                testing::AllOf(HasSubstr("POST /echo"), HasSubstr("X-Player: Orlo")));
}

TEST_F(HttpRequests, every_way_to_fail_has_one_answer) {
    using enum HttpResponse::Failure;
    // The temporary server is gone at the end of this line, so nothing listens at its address any
    // more.
    const std::string closedPort = LoopbackServer(echoBody).address();
    const struct {
        HttpRequest request;
        HttpResponse::Failure failure;
        int status = 0;
    } cases[] = {
        {{.url = server.address() + "/missing"}, None, 404},
        {{.url = server.address() + "/silent", .idleTimeout = 50}, TimedOut},
        {{.url = server.address() + "/silent", .timeout = 50}, TimedOut},
        {{.url = closedPort}, Unreachable},
        {{.url = "file:///etc/hostname"}, Invalid},
        {{.url = server.address(), .headers = {{"X-Name", "a\r\nX-Forged: b"}}}, Invalid},
    };
    for (const auto& [request, failure, status] : cases) {
        // A 404 is a complete answer: failure stays None and only ok() and the status tell. In the
        // other cases no status arrived, so it is 0.
        const HttpResponse response = fetch(request);
        EXPECT_FALSE(response.ok()) << request.url;
        EXPECT_EQ(response.failure, failure) << request.url << ": " << response.error;
        EXPECT_EQ(response.status, status) << request.url;
    }
}

TEST_F(HttpRequests, one_that_hangs_holds_up_no_other_and_progress_reaches_the_total) {
    const std::string large(300'000, 'j');
    HttpProgress last;
    int answers = 0;
    player->request({.url = server.address() + "/silent"}).then([&](const HttpResponse&) { ADD_FAILURE(); });
    for (int i = 0; i < 3; ++i) {
        player->request({.url = server.address(), .body = large})
            .onProgress([&](const HttpProgress& progress) { last = progress; })
            .then([&](const HttpResponse& response) { answers += response.body == large; });
    }
    EXPECT_TRUE(ground.waitUntil([&] { return answers == 3; }, 120));
    // The three transfers share last, but whichever reports last has finished, so both numbers
    // must equal the full size.
    EXPECT_EQ(last.received, std::ssize(large));
    EXPECT_EQ(last.total, std::ssize(large));
}

TEST_F(HttpRequests, a_cancelled_request_and_one_whose_owner_has_gone_say_nothing) {
    const auto mustNotAnswer = [](const HttpResponse&) { ADD_FAILURE(); };
    Handle(player->request({.url = server.address()}).then(mustNotAnswer)).cancel();
    // The probe is a temporary and is destroyed at the end of this statement, which must silence
    // its request just as cancel() does above.
    make<test::Probe>()->request({.url = server.address()}).then(mustNotAnswer);
    // This full exchange gives the two requests above time to answer, if they wrongly would.
    EXPECT_TRUE(fetch({.url = server.address()}).ok());
}
