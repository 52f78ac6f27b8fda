#pragma once
#include "services/gs/core/Environment.h"
#include "services/gs/net/OOBManager.h"
#include "services/gs/state/Persistence.h"

namespace game::gs {

class DefaultCompanionMessagesNotifier;

// The server's configuration: the game's documents by name, and the client's own settings under "__gs". It
// arrives in part "c" of the data that are added to responses, whole or as a delta. The device keeps it for
// starts without a server. Sends rt::CHANGE.
class DefaultConfiguration : public rt::EventDispatcher, public OOBSource, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.configuration.Configuration";

    DefaultConfiguration(Environment& environment, DeviceOnlyPersistence& persistence, OOBManager& oob,
                         DefaultCompanionMessagesNotifier& companion)
        : _environment(environment), _persistence(persistence), _oob(oob), _companion(companion) {}

    const rt::Value& data() const { return _overlay.isNothing() ? _config : _overlaid; }
    const std::vector<std::string>& labels() const { return _labels; }  // of the player's test groups

    // A developer's changes, for this run (see data/OverlayUtils.h). Each overlay is applied on top of the
    // earlier ones. When the server sends a new configuration, only the last overlay is applied to it.
    enum class Earlier { Stay, Go };
    const rt::Value& overlay() const { return _overlay; }
    void setOverlay(rt::Value, Earlier = Earlier::Stay);
    void onCompanionDataReceived(std::string_view messageType, const rt::Value& data);

    rt::Value oobBuildRequest() override;
    void oobProcessResponse(const rt::Value& part) override;

protected:
    void build() override;

private:
    enum OOBState { OOB_IDLE, OOB_ACK, OOB_REQUEST_FULL, OOB_BOOTSTRAP };

    std::string_view defaultKey() const override {
        return "com.vantor.gs.configuration.DefaultConfiguration";
    }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    bool updatesDisabled() const { return _environment.startupInfo()["disableConfigUpdates"].toBool(); }
    void setLabels(const rt::Value&);
    void takeDelta(const rt::Value& part);
    void take(rt::Value config, int version);
    void tellServer(OOBState);

    Environment& _environment;
    DeviceOnlyPersistence& _persistence;
    OOBManager& _oob;
    DefaultCompanionMessagesNotifier& _companion;
    PersistenceHandle _handle;
    rt::Value _config, _overlay, _overlaid;
    int _version = 0;
    std::vector<std::string> _labels;
    OOBState _state = OOB_BOOTSTRAP;  // sent with every request until the server responds
    bool _stateWasSent = false;
};
using Configuration = DefaultConfiguration;

}  // namespace game::gs
