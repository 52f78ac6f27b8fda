#include "services/gs/core/Bootstrap.h"

#include "services/gs/core/APIError.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.bootstrap.ServerBootstrap");
static const Injectable<NullBootstrap> ON_A_DEVICE{"com.vantor.gs.bootstrap.NullBootstrap"};
static const Injectable<ServerBootstrap, Connection> ON_THE_WEB{LOG.name()};

void AbstractBootstrap::fireCallback(bool success) {
    if (!callback) throw APIError("No callback for Bootstrap completion was defined.");
    callback(success);
}

void ServerBootstrap::bootstrap(Injector& injector) {
    Value request = Value::object();
    for (Bootstrappable* service : injector.iterateServices<Bootstrappable>()) {
        const Value part = service->bootstrapRequest();
        if (part.isNothing()) continue;
        request.set(service->bootstrapKey(), part);
        _participants.push_back(service);
    }
    _connection.post("sbs", request,
                     guarded([this](const RequestResult& result) { fireCallback(takeAnswer(result)); }),
                     {.deferOOB = true});
}

bool ServerBootstrap::takeAnswer(const RequestResult& result) {
    const Value& answer = result.params;
    if (!result.success) {
        if (PlatformUtils::isMobile())
            LOG.warn("Client warning: %s", result.error);
        else
            LOG.error("Client error: %s", result.error);
        return false;
    }
    if (!answer["s"].toBool()) {
        LOG.error("Bootstrapping %s error: %s", answer["error"]["t"].toString("unknown"),
                  answer["error"]["m"].toString("N/A"));
        return false;
    }
    try {
        for (Bootstrappable* service : _participants) service->bootstrap(answer[service->bootstrapKey()]);
        return true;
    } catch (const std::runtime_error& error) {
        LOG.error("Error bootstrapping", error);
        return false;
    }
}

}  // namespace game::gs
