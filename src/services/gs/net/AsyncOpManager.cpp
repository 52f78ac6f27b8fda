#include "services/gs/net/AsyncOpManager.h"

#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.async.DefaultAsyncOpManager");
const Injectable<DefaultAsyncOpManager, Environment, Debug, Connection, SystemServices, Configuration> CLASS{
    LOG.name()};

Value errorRecord(Value result, std::string_view reason) {
    return result.set({"_error", "message"}, reason.empty() ? "Unspecified error message" : reason);
}

}  // namespace

DefaultAsyncOpManager::DefaultAsyncOpManager(Environment& environment, Debug& debug, Connection& connection,
                                             SystemServices& system, Configuration& configuration)
    : _environment(environment), _debug(debug), _connection(connection), _system(system),
      _operations("asyncOp", environment, ClassNames::Optional),
      _floodFilter(rt::make<AsyncOpAntiDDoS>(system, configuration)) {}

void DefaultAsyncOpManager::build() {
    if (!_environment.startupInfo()["gameId"].toBool()) throw APIError("Missing gameId in API descriptor");
}

AsyncOpHandler DefaultAsyncOpManager::asyncOp(const std::string& name, Value params, Callback callback) {
    if (params.isNothing()) params = Value::object();
    if (!callback) callback = [](const Value&) {};
    if (_debug.getDebug(DebugFlags::LOCAL_ASYNC_OPS).toBool() && _operations.canInstantiate(name))
        return runLocally(name, params, std::move(callback));
    if (_floodFilter->shouldFilterAsyncOp(name))
        return answerLater(errorRecord({}, DDOS_FILTERED), std::move(callback));

    LOG.debug("asyncOp: sending o=%s", Value().set(name, redacted(params)));
    const Value& definition = _operations.specFor(name);
    const std::string key = rt::md5(name + rt::toJson(params, rt::JsonLayout::Compact, rt::KeyOrder::Sorted));
    if (const Cached* cached = cachedWithin(key, definition["maxAge"].toDouble())) {
        LOG.debug("asyncOp: response o=%s r=%s cached=%d", name, true, 1);
        return answerLater(cached->answer, std::move(callback));
    }

    auto deliver = [this, name, key, callback = std::move(callback)](const RequestResult& result) {
        LOG.debug("asyncOp: response o=%s r=%s cached=%d", name, result.success, 0);
        const Value answer = answerOf(name, key, result);
        std::erase_if(_cache, [this](const auto& entry) {
            return ageOf(entry.second) > std::max(entry.second.age, entry.second.stale);
        });
        callback(answer);
    };
    const RequestId id =
        _connection.post("aOp", Value::object({{"n", name}, {"p", params}}), guarded(std::move(deliver)),
                         {.timeout = definition["timeout"].toInt()});
    return AsyncOpHandler(guarded([this, id] { _connection.cancel(id); }));
}

AsyncOpHandler DefaultAsyncOpManager::runLocally(const std::string& name, Value params, Callback callback) {
    const rt::Handle timer = afterMs(0, [this, name, params, callback = std::move(callback)] {
        Value answer;
        try {
            answer = _operations.instantiate(name)->execute(params);
        } catch (const std::exception& error) {
            return LOG.error("Executing asyncOp %s: o=%s m=%s", name, redacted(params), error);
        }
        callback(answer);
    });
    return AsyncOpHandler([timer] { timer.cancel(); });
}

AsyncOpHandler DefaultAsyncOpManager::answerLater(Value answer, Callback callback) {
    afterMs(0, [answer, callback = std::move(callback)] { callback(answer); });
    return AsyncOpHandler();
}

Value DefaultAsyncOpManager::answerOf(const std::string& name, const std::string& key,
                                      const RequestResult& result) {
    const double maxAge = _operations.specFor(name)["maxAge"].toDouble();
    const double maxStale = _operations.specFor(name)["maxStale"].toDouble();
    if (result.timeout) {
        const Cached* stale = cachedWithin(key, maxStale);
        return stale ? stale->answer : errorRecord(result.toValue(), "Timeout");
    }
    if (!result.success) return errorRecord(result.toValue(), result.error);
    if (!result.params["s"].toBool()) return errorRecord(result.toValue(), result.params["m"].toString());
    if (maxAge > 0 || maxStale > 0)
        _cache[key] = {_system.runtimeInMilliseconds(), maxAge, maxStale, result.params["r"]};
    return result.params["r"];
}

const DefaultAsyncOpManager::Cached* DefaultAsyncOpManager::cachedWithin(const std::string& key,
                                                                         double seconds) const {
    const auto found = _cache.find(key);
    return found != _cache.end() && ageOf(found->second) < seconds ? &found->second : nullptr;
}

double DefaultAsyncOpManager::ageOf(const Cached& cached) const {
    return double(_system.runtimeInMilliseconds() - cached.ts) / 1000;
}

}  // namespace game::gs
