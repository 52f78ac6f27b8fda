#include "server/Server.h"

#include "data/Log.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "server/Service.h"

namespace server {
namespace {

using rt::StringUtil::split;

// Returns the parts that match the pattern's stars.
std::optional<std::vector<std::string>> match(std::string_view pattern, std::string_view path) {
    const auto wanted = split(pattern, '/'), given = split(path, '/');
    std::vector<std::string> parts;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        if (i >= given.size()) return std::nullopt;
        if (wanted[i] == "**") {
            parts.emplace_back(path.substr(std::size_t(given[i].data() - path.data())));
            return parts;
        }
        const bool isAny = wanted[i] == "*" && !given[i].empty();
        if (isAny)
            parts.emplace_back(given[i]);
        else if (wanted[i] != given[i])
            return std::nullopt;
    }
    return wanted.size() == given.size() ? std::optional(parts) : std::nullopt;
}

Response route(Call& call) {
    const HttpRequest& request = call.request;
    if (request.body.size() > LARGEST_BODY) throw Rejection{413, "the body is too large"};
    if (std::ranges::count(split(request.path, '/'), "..")) throw Rejection{400, "the path leads upwards"};

    bool isKnownPath = false;
    for (const std::string_view name : Routes::names()) {
        const std::size_t gap = name.find(' ');
        auto parts = match(name.substr(gap + 1), request.path);
        isKnownPath |= parts.has_value();
        if (!parts || name.substr(0, gap) != (request.method == "HEAD" ? "GET" : request.method)) continue;
        call.pathParts = std::move(*parts);
        return Routes::run(name, call);
    }
    throw isKnownPath ? Rejection{405, "not with this method"} : Rejection{404, "there is nothing here"};
}

Response explain(const std::exception_ptr& trouble) {
    try {
        std::rethrow_exception(trouble);
    } catch (const Rejection& rejection) {
        return Response::error(rejection.status, rejection.why);
    } catch (const Refusal& refusal) {
        return Response::error(400, refusal.text);
    } catch (const std::exception& error) {
        // The request's path is left out, as it may hold a client id.
        rt::getLogger("Server").error("A request failed: %s", error.what());
        return Response::error(500, "the server could not do that");
    }
}

}  // namespace

Response Response::json(const Value& body, int status) {
    return {status, "application/json", rt::toJson(body)};
}

Response Response::error(int status, std::string_view why) {
    return json(Value::object({{"_error", why}}), status);
}

void Server::transact(const std::function<void()>& work) {
    try {
        if (_database.begin()) _content.forgetDerived();
        work();
        _database.run("COMMIT");
    } catch (const DatabaseError& error) {
        _database.rollBack();
        if (error.mayBeginAnew) _database.beginAnew();
        throw;
    } catch (...) {
        _database.rollBack();
        throw;
    }
}

// Runs inside the transaction of `handle`, which also deals with errors of the database itself.
Response Server::answer(const HttpRequest& request, Milliseconds now) {
    _database.run("SAVEPOINT request");
    Response response;
    try {
        Call call(_database, _content, request, now);
        response = route(call);
    } catch (const DatabaseError&) {
        throw;
    } catch (...) {
        _database.run("ROLLBACK TO request");
        response = explain(std::current_exception());
    }
    _database.run("RELEASE request");
    return response;
}

std::vector<Response> Server::handle(std::span<const HttpRequest* const> requests, Milliseconds now,
                                     const std::function<bool(std::size_t)>& mayGoOn) {
    std::vector<Response> responses;
    try {
        transact([&] {
            for (const HttpRequest* request : requests) {
                if (!mayGoOn(responses.size())) return;
                responses.push_back(answer(*request, now));
            }
        });
    } catch (const DatabaseError&) {
        responses.clear();
        if (requests.size() == 1) return {explain(std::current_exception())};
        for (const HttpRequest* request : requests) responses.push_back(handle(*request, now));
    }
    return responses;
}

std::string Server::command(std::span<const std::string> words, Milliseconds now) {
    if (words.empty() || !Commands::contains(words[0])) {
        std::string known;
        for (const std::string_view name : Commands::names()) known.append(" ").append(name);
        throw std::invalid_argument("the commands are:" + known);
    }
    std::string output;
    const HttpRequest none;
    Call call(_database, _content, none, now);
    try {
        transact([&] { output = Commands::run(words[0], call, words.subspan(1)); });
    } catch (const Rejection& rejection) {
        throw std::invalid_argument(rejection.why);
    }
    return output;
}

}  // namespace server
