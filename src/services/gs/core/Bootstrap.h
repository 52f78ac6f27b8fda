// Decides when a started client is ready. On a device it is ready at once. On a web page it first needs a
// response from the server.
#pragma once
#include "services/gs/core/Injector.h"
#include "services/gs/net/Connection.h"

namespace game::gs {

class AbstractBootstrap : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.bootstrap.Bootstrap";

    rt::Function<void(bool success)> callback;
    virtual void bootstrap(Injector&) = 0;

protected:
    void fireCallback(bool success);
};
using Bootstrap = AbstractBootstrap;

class NullBootstrap : public AbstractBootstrap {
public:
    void bootstrap(Injector&) override { fireCallback(true); }
};

// A service that needs data from the server before the client is ready.
class Bootstrappable : public PriorityService {
public:
    virtual std::string_view bootstrapKey() const = 0;
    virtual rt::Value bootstrapRequest() = 0;  // absent if the service needs nothing
    virtual void bootstrap(const rt::Value& response) = 0;

protected:
    ~Bootstrappable() = default;
};

// Sends one request, "sbs", for all services. Without a response the start fails.
class ServerBootstrap : public AbstractBootstrap {
public:
    explicit ServerBootstrap(Connection& connection) : _connection(connection) {}
    void bootstrap(Injector&) override;

private:
    bool takeAnswer(const RequestResult&);

    Connection& _connection;
    std::vector<Bootstrappable*> _participants;
};

}  // namespace game::gs
