// The game's real server, inside the test and on its clock, with handles to make trouble:
//
//     game.server().trouble("dsu", test::AnswerLost{});
//     game.server().lie("CheckDailyLoginOp", [](rt::Value reply) { return reply.set("r", 7); });
//     EXPECT_EQ(game.server().requests("dsu").size(), 2);
//
// A name is that of an operation, of a request below gs/<game>/, or a path.
#pragma once
#include "runtime/net/Http.h"
#include "server/Server.h"

#include <variant>

namespace test {

struct Late {
    rt::Milliseconds by;
};
struct Silent {};      // it never arrives
struct AnswerLost {};  // it is done, and nobody is told
struct Twice {};       // it arrives twice
struct Stale {};       // it is done, and gets the previous answer
struct Status {
    int code;
};
struct Garbled {  // it is done, and this is the answer
    std::string body;
};
struct Lie {  // it is done, and this becomes of the answer
    std::function<rt::Value(const rt::Value& reply)> rewrite;
};
struct ForSomebodyElse {};  // it is done, and the answer names another player
using Trouble = std::variant<Late, Silent, AnswerLost, Twice, Stale, Status, Garbled, Lie, ForSomebodyElse>;

class TestServer {
public:
    // Unless it is live it has none of the packed documents, so no event or campaign gets into a test
    // unasked.
    TestServer(std::string packageFolder, bool live)
        : _packageFolder(std::move(packageFolder)), _live(live) {}

    void serve(rt::Http&);

    void trouble(const std::string& name, Trouble, int times = 1);
    void lie(const std::string& name,
             std::function<rt::Value(rt::Value reply)>);  // until it gets an empty one
    // Asked at every request that has no trouble of its own.
    void misbehave(std::function<std::optional<Trouble>()> mood) { _mood = std::move(mood); }
    void down() { _down = true; }
    void up() { _down = false; }

    void content(const std::string& name, std::string_view json);
    void offerCampaigns();  // a live server's own, which would open in the way of other tests
    void loseFile() { restore({}); }
    using Snapshot = server::Database::Rows;
    Snapshot snapshot();
    void restore(const Snapshot&);
    void keepIn(const std::string& folder);  // as server.db, for hollowmere-server --data FOLDER

    struct Heard {
        std::string name;
        rt::Value body;
        server::HttpRequest request;
    };
    std::vector<Heard> requests(std::string_view name = {}) const;  // all that were sent, also in vain
    void forgetRequests() { _heard.clear(); }
    std::string command(std::string_view text);  // words apart by blanks; JSON, if any, comes last

    // Somebody on another device.
    struct Player {
        rt::Value call(const std::string& operation,
                       const rt::Value& params = rt::Value::object()) const;  // its result
        rt::Value post(const std::string& request, const rt::Value& body = rt::Value::object()) const;

        TestServer& server;
        std::string device, key;  // an early game has no key
    };
    Player player(std::string device, std::string key = "") {
        return {*this, std::move(device), std::move(key)};
    }

    server::Response handle(const server::HttpRequest&);
    double cpuMilliseconds() const { return _cpuMilliseconds; }  // which a real game does not spend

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
