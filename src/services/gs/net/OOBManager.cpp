#include "services/gs/net/OOBManager.h"

#include "services/gs/core/APIError.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.oob.SimpleOOBManager");
static const Injectable<SimpleOOBManager> CLASS{LOG.name()};

void SimpleOOBManager::add(const std::string& key, Entry entry) {
    if (key.empty()) throw APIError("null key");
    if (!_sources.emplace(key, std::move(entry)).second) throw APIError("key %s is already registered", key);
}

void SimpleOOBManager::unregister(const std::string& key) {
    if (key.empty()) throw APIError("null key");
    if (!_sources.erase(key)) throw APIError("key %s is not registered", key);
}

void SimpleOOBManager::processRequest(Value& request) {
    if (!request.isObject()) throw APIError("null request");
    if (request.has(OOB_KEY)) throw APIError("request already contains OOB key '%s'", OOB_KEY);
    for (const auto& [key, entry] : std::map(_sources)) {
        try {
            if (const Value part = entry.owner ? entry.source->oobBuildRequest() : Value(); !part.isNothing())
                request.set({OOB_KEY, key}, part);
        } catch (const std::exception& error) {
            LOG.error("processRequest(): k=%s", key, error);
        }
    }
}

void SimpleOOBManager::processResponse(const Value& reply) {
    if (reply.isNothing()) throw APIError("null response");
    const Value envelope = reply[OOB_KEY];
    if (!envelope.isObject()) return;
    for (const auto& [key, entry] : std::map(_sources)) {
        try {
            if (entry.owner && !envelope[key].isNull()) entry.source->oobProcessResponse(envelope[key]);
        } catch (const std::exception& error) {
            LOG.error("processResponse(): k=%s d=%s", key, redacted(envelope[key]), error);
        }
    }
}

}  // namespace game::gs
