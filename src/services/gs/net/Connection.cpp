#include "services/gs/net/Connection.h"

#include "services/gs/core/Logger.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.connection.BackendConnection");
static const Injectable<BackendConnection, Backend, OOBManager, Worker> CLASS{LOG.name()};
static constexpr int CONNECT_RETRY_DELAY = 5000;

Value RequestResult::toValue() const {
    Value record = Value::object({{"networkResult", int(networkResult)}, {"statusCode", statusCode}});
    if (timeout) return record.set("timeout", true);
    record.set("success", success);
    if (success) return record.set("params", params);
    if (!networkMessage.empty()) record.set("networkMessage", networkMessage);
    return record.set("error", error);
}

void BackendConnection::build() {
    _backend.delegate = this;
    _worker->delegate = this;
}

void BackendConnection::ending() {
    _backend.delegate = nullptr;
    _worker->stop();
}

RequestId BackendConnection::post(std::string name, Value params, Callback callback, PostOptions options) {
    _oob.processRequest(params);
    _queue.push_back({{_nextId, std::move(name), std::move(params)}, std::move(callback), options});
    _worker->notify();
    return _nextId++;
}

void BackendConnection::cancel(RequestId id) {
    _backend.cancelRequest(id);
    release(id);
}

bool BackendConnection::hasWork(Worker&) {
    return std::ranges::any_of(_queue, &Record::pending);
}

void BackendConnection::doWork(Worker&) {
    if (_backend.isConnected()) return sendPending();
    _backend.connect(guarded([this] { _worker->restart(); }), guarded([this](std::string_view message) {
                         LOG.warn("connectErrorCallback(%s), retrying in 5s", message);
                         _worker->resume(CONNECT_RETRY_DELAY);
                     }));
}

void BackendConnection::sendPending() {
    for (Record& record : _queue) {
        if (!std::exchange(record.pending, false)) continue;
        record.timer.cancel();
        if (record.options.timeout > 0)
            record.timer = afterMs(record.options.timeout, [this, id = record.request.id] {
                LOG.debug("Request %s timed out", id);
                answer(*release(id), {.timeout = true, .networkResult = NetworkResult::TIMEOUT});
            });
        _backend.sendRequest(record.request);
    }
    _worker->resume();
}

void BackendConnection::onResponse(RequestId id, const Value& reply) {
    const rt::Ref<BackendConnection> whole(this);
    const std::optional<Record> record = release(id);
    if (!record) return LOG.debug("onResponse(): q=%s i=%s r=gone, ignoring...", _queue.size(), id);

    const bool success = !reply["_error"].toBool();
    if (!record->options.deferOOB) _oob.processResponse(reply);
    answer(*record,
           {.success = success,
            .networkResult = NetworkResult(reply["_networkResult"].toInt(int(NetworkResult::UNKNOWN))),
            .statusCode = reply["_statusCode"].toInt(),
            .params = success ? reply : Value(),
            .error = reply["_error"].toString(),
            .networkMessage = reply["_networkMessage"].toString()});
    if (record->options.deferOOB) _oob.processResponse(reply);
}

void BackendConnection::onDisconnect() {
    LOG.debug("onDisconnect(): BackendConnection: c=%s q=%s", _backend.isConnected(), _queue.size());
    for (Record& record : _queue) record.pending = true;
    _worker->restart();
}

std::optional<BackendConnection::Record> BackendConnection::release(RequestId id) {
    const auto found = std::ranges::find(_queue, id, [](const Record& record) { return record.request.id; });
    if (found == _queue.end()) return std::nullopt;
    Record record = std::move(*found);
    _queue.erase(found);
    record.timer.cancel();
    return record;
}

void BackendConnection::answer(const Record& record, const RequestResult& result) {
    try {
        if (record.callback) record.callback(result);
    } catch (const std::exception& error) {
        rt::reportUncaught(error);
    }
}

}  // namespace game::gs
