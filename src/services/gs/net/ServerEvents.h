#pragma once
#include "services/gs/net/OOBManager.h"
#include "services/gs/state/Persistence.h"

namespace game::gs {

// Sends the events that the server adds to its responses (part "e"): each once, in order, under its own name.
// The number of the last event is saved together with the changes that its listeners have made, so no event
// is sent again after a restart.
class OOBServerEvents : public rt::EventDispatcher, public OOBSource, public Lifecycle, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.events.ServerEvents";

    OOBServerEvents(MandatoryPersistence& persistence, OOBManager& oob)
        : _persistence(persistence), _oob(oob) {}

    rt::Value oobBuildRequest() override;
    void oobProcessResponse(const rt::Value& part) override;
    void onStartup() override;

protected:
    void build() override;

private:
    std::string_view defaultKey() const override { return "com.vantor.gs.events.OOBServerEvents"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int, const rt::Value& blob) override {
        _seen = _acknowledged = blob["ack"].toInt64();
    }
    rt::Value persist(std::string_view) override { return rt::Value::object({{"ack", _acknowledged}}); }

    void scheduleDispatch();

    MandatoryPersistence& _persistence;
    OOBManager& _oob;
    PersistenceHandle _handle;
    std::int64_t _seen = 0, _acknowledged = 0, _acknowledgementSent = 0;
    std::vector<rt::Value> _queue;
    bool _started = false;
};
using ServerEvents = OOBServerEvents;

}  // namespace game::gs
