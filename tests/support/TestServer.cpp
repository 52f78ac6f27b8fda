/*
 * Answers the game's HTTP requests with the server's own code, in the same process and on a
 * database in memory. serve() routes requests to take(), which notes each one, picks its trouble
 * and returns a function for Http to ask until it has a response. That function calls answer(),
 * which passes the request to the server through handle() and then spoils the result as the
 * trouble demands. An empty optional means that there is no answer yet.
 */
#include "support/TestServer.h"

#include "data/StringUtil.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/clock/TimeSource.h"
#include "services/gs/GS.h"
#include "services/gs/core/Utils.h"
#include "support/FrameTimes.h"

#include <filesystem>

namespace test {
namespace {

using rt::Value;

// Null if there is no trouble or it is of another kind, so the result can be tested directly.
template <class Kind> const Kind* kindOf(const std::optional<Trouble>& trouble) {
    return trouble ? std::get_if<Kind>(&*trouble) : nullptr;
}

TestServer::Heard asHeard(const rt::HttpRequest& sent) {
    const auto url = game::gs::URL::parse(sent.url);
    server::HttpRequest request{.method = !sent.method.empty() ? sent.method
                                          : sent.body          ? "POST"
                                                               : "GET",
                                .path = url.path.substr(1),
                                .body = sent.body.value_or("")};
    // Parameters become text, whatever type the parser gave them.
    for (const auto& [name, value] : url.parameters.members()) request.query[name] = value.toString();
    // Names are put in lower case because they are looked up that way, as "content-encoding" is
    // below.
    for (const auto& [name, value] : sent.headers)
        request.headers[game::gs::StringUtils::toLowerCase(name)] = value;

    const bool isGzipped = request.header("content-encoding") == "gzip";
    // A body that is not JSON becomes an empty value, so that such requests can be noted too.
    const Value body =
        rt::tryParseJson(isGzipped ? rt::uncompress(request.body) : request.body).value_or(Value());
    // Requests under gs/ go by their last part, others by the whole path. The operation aOp goes
    // by the "n" in its body: gs/test/aOp with {"n": "buy"} is heard as "buy".
    const std::string name =
        request.path.starts_with("gs/") ? url.path.substr(url.path.rfind('/') + 1) : request.path;
    return {name == "aOp" ? body["n"].toString() : name, body, request};
}

}  // namespace

server::Server& TestServer::core() {
    // The server is built by the first call that needs it, and kept.
    if (_core) return *_core;
    _core.emplace(server::Database::IN_MEMORY, server::Content(_packageFolder + "/server"));
    // There are no campaigns until offerCampaigns puts the packaged ones in.
    _core->content().setDocument("campaigns", {});
    if (!_live) _core->content().forgetDocuments();
    return *_core;
}

server::Response TestServer::handle(const server::HttpRequest& request) {
    const double start = test::cpuMilliseconds();
    server::Response response = core().handle(request, rt::now());
    // Adds up over all calls; the first also counts the building of the server.
    _cpuMilliseconds += test::cpuMilliseconds() - start;
    return response;
}

// The server also has a second name, for a game that was started with --server.
void TestServer::serve(rt::Http& http) {
    for (const std::string_view address : {game::GS::HOME, std::string_view("https://pier.example/")})
        http.route(std::string(address), [this](const rt::HttpRequest& request) { return take(request); });
}

rt::Http::Answering TestServer::take(const rt::HttpRequest& sent) {
    // Noted before anything can go wrong, so requests() also lists what a server that is down did
    // not answer. The copy stays valid while _heard grows.
    Heard heard = _heard.emplace_back(asHeard(sent));
    if (_down)
        return [] { return rt::HttpResponse{rt::HttpResponse::Failure::Unreachable, "the server is down"}; };

    std::optional<Trouble> trouble = _mood ? _mood() : std::nullopt;
    if (auto& planned = _troubles[heard.name]; !planned.empty()) {
        // A planned trouble overrides the mood and is used up by one request. While the server is
        // down, the plan stays untouched.
        trouble = planned.front();
        planned.erase(planned.begin());
    }
    // The server does not see this request at all, unlike one whose answer is lost.
    if (kindOf<Silent>(trouble)) return [] { return std::nullopt; };

    // Runs again at each asking, so the response is kept in the closure: once there is one, the
    // server is not asked again.
    return [this, heard, trouble, start = rt::sinceStart(),
            response = std::optional<rt::HttpResponse>()]() mutable {
        heard.request.waited = rt::sinceStart() - start;
        if (!response) response = answer(heard, trouble);
        const Late* late = kindOf<Late>(trouble);
        // The server has done its work by now, and only the answer is held back: with Late, until
        // the wait reaches `by`; with AnswerLost, for good.
        return kindOf<AnswerLost>(trouble) || (late && heard.request.waited < late->by) ? std::nullopt
                                                                                        : response;
    };
}

std::optional<rt::HttpResponse> TestServer::answer(const Heard& heard,
                                                   const std::optional<Trouble>& trouble) {
    if (const Status* status = kindOf<Status>(trouble)) return rt::HttpResponse{.status = status->code};
    // The first answer is thrown away, but what the request did to the database stays.
    if (kindOf<Twice>(trouble)) handle(heard.request);
    server::Response response = handle(heard.request);
    // The server wants to be asked again later, so nothing is stored and the next asking calls it
    // anew.
    if (response.later) return std::nullopt;

    // Keeps the fresh answer before anything spoils it, and takes out the one before, which Stale
    // sends instead. The first Stale of a name gets a default response.
    const server::Response previous = std::exchange(_lastAnswers[heard.name], response);
    if (kindOf<Stale>(trouble)) response = previous;
    if (const Garbled* garbled = kindOf<Garbled>(trouble)) response.body = garbled->body;
    if (const Lie* lie = kindOf<Lie>(trouble))
        if (const auto reply = rt::tryParseJson(response.body))
            response.body = rt::toJson(lie->rewrite(*reply));
    if (kindOf<ForSomebodyElse>(trouble)) response.headers["X-GS-ClientId"] = rt::md5("somebody else");
    // Unlike a planned trouble, this rewriting applies to every answer of the name that gets this
    // far.
    if (const auto& lie = _lies[heard.name]) response.body = rt::toJson(lie(rt::parseJson(response.body)));

    rt::HttpResponse answer{.status = response.status, .headers = {{"Content-Type", response.contentType}}};
    for (const auto& [name, value] : response.headers) answer.headers.push_back({name, value});
    if (heard.request.method != "HEAD") answer.body = response.body;
    return answer;
}

void TestServer::trouble(const std::string& name, Trouble kind, int times) {
    // Joins the end of the queue: with `times` 2, two requests of this name meet it, after those
    // already planned.
    _troubles[name].insert(_troubles[name].end(), std::size_t(times), kind);
}

void TestServer::lie(const std::string& name, std::function<Value(Value)> rewrite) {
    _lies[name] = std::move(rewrite);
}

void TestServer::offerCampaigns() {
    content("campaigns", core().content().file("campaigns.json").value());
}

void TestServer::content(const std::string& name, std::string_view json) {
    core().content().setDocument(name, rt::parseJson(json));
}

TestServer::Snapshot TestServer::snapshot() {
    // The order of rowid lets restore() insert the rows in the same sequence.
    return core().database().run("SELECT * FROM records ORDER BY rowid");
}

void TestServer::restore(const Snapshot& rows) {
    server::Database& database = core().database();
    database.run("DELETE FROM records");
    for (const auto& row : rows)
        database.run("INSERT INTO records VALUES(?, ?, ?, ?)", {row[0], row[1], row[2], row[3]});
}

void TestServer::keepIn(const std::string& folder) {
    const std::filesystem::path file = std::filesystem::path(folder) / "server.db";
    // VACUUM INTO refuses to write to a file that already has content.
    std::filesystem::remove(file);
    core().database().run("VACUUM INTO ?", {file.string()});
}

std::vector<TestServer::Heard> TestServer::requests(std::string_view name) const {
    std::vector<Heard> found = _heard;
    // An empty name removes nothing, so it gives all requests.
    std::erase_if(found, [&](const Heard& heard) { return !name.empty() && heard.name != name; });
    return found;
}

std::string TestServer::command(std::string_view text) {
    // Everything from the first brace or bracket on is one word, spaces included: give a {"x": 1}
    // makes three words. Without JSON, min() turns npos into the length of the text.
    const std::size_t json = std::min(text.find_first_of("{["), text.size());
    const auto before = rt::StringUtil::split(rt::StringUtil::trim(text.substr(0, json)), ' ');
    std::vector<std::string> words(before.begin(), before.end());
    if (json < text.size()) words.emplace_back(text.substr(json));
    return core().command(words, rt::now());
}

Value TestServer::Player::post(const std::string& request, const Value& body) const {
    const std::map<std::string, std::string> credentials{{"x-gs-deviceid", device}, {"x-gs-devicekey", key}};
    // Goes straight to handle(), so this request is not noted and meets no trouble or lie.
    return rt::parseJson(
        server.handle({"POST", "gs/test/" + request, {}, credentials, rt::toJson(body)}).body);
}

Value TestServer::Player::call(const std::string& operation, const Value& params) const {
    // The operation's result lies two levels down in the reply.
    return post("aOp", Value::object({{"n", operation}, {"p", params}}))["r"]["r"];
}

}  // namespace test
