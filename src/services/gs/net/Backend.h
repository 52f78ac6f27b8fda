#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game::gs {

using RequestId = std::uint32_t;

enum class NetworkResult { SUCCESS, TIMEOUT, CONNECT_FAILURE, UNKNOWN };  // SUCCESS: any response

class BackendDelegate {
public:
    // `reply` is the server's response, with "_networkResult" and "_statusCode" added. After a failure it has
    // "_error".
    virtual void onResponse(RequestId, const rt::Value& reply) = 0;
    virtual void onDisconnect() = 0;

protected:
    ~BackendDelegate() = default;
};

// Sends requests to the server. The response never comes before `sendRequest` has returned.
class Backend : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.backend.Backend";

    struct Request {
        RequestId id = 0;
        std::string name;
        rt::Value params;
    };

    BackendDelegate* delegate = nullptr;

    virtual bool isConnected() const { return true; }
    virtual std::string clientId() const { return {}; }
    virtual void connect(rt::Action success, rt::Function<void(std::string_view)> /*error*/) {
        afterMs(0, std::move(success));
    }
    virtual void sendRequest(const Request&) = 0;
    virtual void cancelRequest(RequestId) {}

protected:
    // Tells the delegate that the request got no complete response.
    void fail(RequestId, int status, std::string_view message, std::string_view error);
};

// For a build without a server. Every request fails as if the server were unreachable.
class NullBackend : public Backend {
public:
    void sendRequest(const Request&) override;
};

}  // namespace game::gs
