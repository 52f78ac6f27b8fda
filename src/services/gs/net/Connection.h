#pragma once
#include "services/gs/net/Backend.h"
#include "services/gs/net/OOBManager.h"
#include "services/gs/net/Worker.h"

namespace game::gs {

struct RequestResult {
    rt::Value toValue() const;

    bool success = false;
    bool timeout = false;  // the limit in PostOptions has passed
    NetworkResult networkResult = NetworkResult::UNKNOWN;
    int statusCode = 0;
    rt::Value params;  // the whole response of a successful request
    std::string error, networkMessage;
};

struct PostOptions {
    std::int64_t timeout = 0;  // ms after the request is sent; 0: only the transport's limit
    bool deferOOB = false;     // true: the callback is called before the services get their OOB data
};

// The queue for all calls to the backend. `post` adds the services' OOB data (see OOBManager.h) to the
// request, which is sent on the next turn of the main loop. The callback is called once, unless the request
// is cancelled. A failed request is not repeated.
class BackendConnection : public rt::Object, private BackendDelegate, private WorkerDelegate {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.connection.Connection";
    using Callback = rt::Function<void(const RequestResult&)>;

    BackendConnection(Backend& backend, OOBManager& oob, Worker& worker)
        : _backend(backend), _oob(oob), _worker(&worker) {}

    RequestId post(std::string name, rt::Value params, Callback, PostOptions = {});
    void cancel(RequestId);
    std::string clientId() const { return _backend.clientId(); }

protected:
    void build() override;
    void ending() override;

private:
    struct Record {
        Backend::Request request;
        Callback callback;
        PostOptions options;
        bool pending = true;
        rt::Handle timer;
    };

    bool hasWork(Worker&) override;
    void doWork(Worker&) override;
    void onResponse(RequestId, const rt::Value& reply) override;
    void onDisconnect() override;

    void sendPending();
    std::optional<Record> release(RequestId);
    static void answer(const Record&, const RequestResult&);

    Backend& _backend;
    OOBManager& _oob;
    const rt::Ref<Worker> _worker;
    std::vector<Record> _queue;
    RequestId _nextId = 0;
};
using Connection = BackendConnection;

}  // namespace game::gs
