// The game's real server, inside the test and on its clock, with functions that cause faults:
//
//     game.server().trouble("dsu", test::AnswerLost{});
//     game.server().lie("CheckDailyLoginOp", [](rt::Value reply) { return reply.set("r", 7); });
//     EXPECT_EQ(game.server().requests("dsu").size(), 2);
//
// `name` is an operation, a request below gs/<game>/, or a path.
#pragma once
#include "runtime/net/Http.h"
#include "server/Server.h"

#include <variant>

namespace test {

struct Late {
    rt::Milliseconds by;
};
struct Silent {};      // the request never arrives
struct AnswerLost {};  // the request is carried out, and its response is lost
struct Twice {};       // the request arrives twice
struct Stale {};       // the request is carried out, and gets the previous response
struct Status {
    int code;
};
struct Garbled {  // the request is carried out, and this is the response
    std::string body;
};
struct Lie {  // the request is carried out, and its response rewritten
    std::function<rt::Value(const rt::Value& reply)> rewrite;
};
struct ForSomebodyElse {};  // the response names another player
using Trouble = std::variant<Late, Silent, AnswerLost, Twice, Stale, Status, Garbled, Lie, ForSomebodyElse>;

class TestServer {
public:
    // Without `live`, the server has none of the packed documents, so no event disturbs a test.
    TestServer(std::string packageFolder, bool live)
        : _packageFolder(std::move(packageFolder)), _live(live) {}

    void serve(rt::Http&);

    void trouble(const std::string& name, Trouble, int times = 1);
    void lie(const std::string& name,
             std::function<rt::Value(rt::Value reply)>);  // an empty function ends this
    // Called for every request that has no trouble of its own.
    void misbehave(std::function<std::optional<Trouble>()> mood) { _mood = std::move(mood); }
    void down() { _down = true; }
    void up() { _down = false; }

    void content(const std::string& name, std::string_view json);
    void offerCampaigns();  // not by default: their popups would disturb other tests
    void loseFile() { restore({}); }
    using Snapshot = server::Database::Rows;
    Snapshot snapshot();
    void restore(const Snapshot&);
    void keepIn(const std::string& folder);  // writes server.db there, for hollowmere-server --data FOLDER

    struct Heard {
        std::string name;
        rt::Value body;
        server::HttpRequest request;
    };
    std::vector<Heard> requests(std::string_view name = {}) const;  // all that were sent, also failed ones
    void forgetRequests() { _heard.clear(); }
    std::string command(std::string_view text);  // words with blanks between them; JSON, if any, comes last

    // A player on another device.
    struct Player {
        rt::Value call(const std::string& operation,
                       const rt::Value& params = rt::Value::object()) const;  // its result
        rt::Value post(const std::string& request, const rt::Value& body = rt::Value::object()) const;

        TestServer& server;
        std::string device, key;  // early versions of the game send no key
    };
    Player player(std::string device, std::string key = "") {
        return {*this, std::move(device), std::move(key)};
    }

    server::Response handle(const server::HttpRequest&);
    double cpuMilliseconds() const { return _cpuMilliseconds; }  // the server's own, not the game's

private:
    server::Server& core();
    rt::Http::Answering take(const rt::HttpRequest&);
    std::optional<rt::HttpResponse> answer(const Heard&, const std::optional<Trouble>&);

    const std::string _packageFolder;
    const bool _live;
    std::optional<server::Server> _core;
    bool _down = false;
    std::map<std::string, std::vector<Trouble>> _troubles;
    std::function<std::optional<Trouble>()> _mood;
    std::map<std::string, std::function<rt::Value(rt::Value)>> _lies;
    std::map<std::string, server::Response> _lastAnswers;
    std::vector<Heard> _heard;
    double _cpuMilliseconds = 0;
};

}  // namespace test
