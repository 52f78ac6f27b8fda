#include "services/gs/net/Backend.h"

#include "services/gs/core/Injector.h"

namespace game::gs {

static const Injectable<NullBackend> CLASS{"com.vantor.gs.backend.NullBackend"};

void Backend::fail(RequestId id, int status, std::string_view message, std::string_view error) {
    if (!delegate) return;
    delegate->onResponse(id, rt::Value::object({{"_networkResult", int(NetworkResult::CONNECT_FAILURE)},
                                                {"_statusCode", status},
                                                {"_networkMessage", message},
                                                {"_error", error}}));
}

void NullBackend::sendRequest(const Request& request) {
    afterMs(0, [this, id = request.id] { fail(id, 0, "no backend", "Server unreachable (no backend)"); });
}

}  // namespace game::gs
