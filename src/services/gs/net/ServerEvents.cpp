#include "services/gs/net/ServerEvents.h"

namespace game::gs {

using rt::Value;

static const Injectable<OOBServerEvents, Mandatory, OOBManager> CLASS{"com.vantor.gs.events.OOBServerEvents"};

void OOBServerEvents::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
    _oob.registerSource("e", *this);
}

Value OOBServerEvents::oobBuildRequest() {
    if (_acknowledged <= _acknowledgementSent) return {};
    _acknowledgementSent = _acknowledged;
    return Value::object({{"a", _acknowledged}});
}

void OOBServerEvents::oobProcessResponse(const Value& part) {
    for (const Value& event : part["q"].elements()) {
        const std::int64_t sequence = event["s"].toInt64();
        // If the server repeats an event that we have acknowledged, the acknowledgement was lost. The 0 makes
        // `oobBuildRequest` send the acknowledgement again.
        if (sequence <= _acknowledgementSent) _acknowledgementSent = 0;
        if (sequence <= _seen || !event["t"].isText()) continue;
        _seen = sequence;
        _queue.push_back(event);
    }
    scheduleDispatch();
}

void OOBServerEvents::onStartup() {
    _started = true;
    scheduleDispatch();
}

void OOBServerEvents::scheduleDispatch() {
    if (!_started || _queue.empty()) return;
    afterMs(0, [this] {
        for (const Value& event : std::exchange(_queue, {})) {
            sendText(event["t"].text(), event["d"]);
            _acknowledged = event["s"].toInt64();
            _persistence.persist(*this);
        }
    });
}

}  // namespace game::gs
