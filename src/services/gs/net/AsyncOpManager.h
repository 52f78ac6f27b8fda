#pragma once
#include "services/gs/net/AsyncOpAntiDDoS.h"
#include "services/gs/net/AsyncOpHandler.h"
#include "services/gs/net/ClassFactory.h"
#include "services/gs/net/Connection.h"

namespace game::gs {

// Runs named operations on the server. For each, the descriptor's "asyncOps" may set a "timeout" in
// milliseconds. For "maxAge" seconds, a saved response is returned without asking the server again. For
// "maxStale" seconds, it is returned if the server does not reply in time.
class DefaultAsyncOpManager : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.async.AsyncOpManager";
    static constexpr std::string_view DDOS_FILTERED = "DDoS Filtered";

    // Gets {r: result} or {_error: {message}}. It is called at most once, on a later turn of the main loop.
    using Callback = rt::Function<void(const rt::Value& answer)>;

    DefaultAsyncOpManager(Environment&, Debug&, Connection&, SystemServices&, Configuration&);

    AsyncOpHandler asyncOp(const std::string& name, rt::Value params = {}, Callback = {});

protected:
    void build() override;

private:
    struct Cached {
        rt::Milliseconds ts = 0;
        double age = 0, stale = 0;
        rt::Value answer;
    };

    AsyncOpHandler runLocally(const std::string& name, rt::Value params, Callback);
    AsyncOpHandler answerLater(rt::Value answer, Callback);
    rt::Value answerOf(const std::string& name, const std::string& key, const RequestResult&);
    const Cached* cachedWithin(const std::string& key, double seconds) const;
    double ageOf(const Cached&) const;

    Environment& _environment;
    Debug& _debug;
    Connection& _connection;
    SystemServices& _system;
    const ClassFactory<AsyncOp> _operations;
    const rt::Ref<AsyncOpAntiDDoS> _floodFilter;
    std::map<std::string, Cached> _cache;
};
using AsyncOpManager = DefaultAsyncOpManager;

}  // namespace game::gs
