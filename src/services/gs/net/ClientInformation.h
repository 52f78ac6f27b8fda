#pragma once
#include "services/gs/core/SystemServices.h"
#include "services/gs/net/OOBManager.h"
#include "services/gs/state/Persistence.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

namespace ClientInformationNames {
constexpr std::string_view Version = "version", ApiVersion = "api", StateVersion = "state",
                           AppVersion = "app", OsVersion = "os", StoreVersion = "store";
constexpr std::string_view Device = "device", DeviceModel = "model", DeviceIdentifier = "id",
                           DeviceMacAddress = "mac", DeviceJudi = "judi", DevicePlatform = "platform";
constexpr std::string_view Locale = "locale", GameLocale = "gameLocale", TimeZone = "tz", Country = "country";
constexpr std::string_view Arbitrary = "arbitrary";
}  // namespace ClientInformationNames

// Sends the server the data of the app, the device and the game's identifiers, in part "h" of the data that
// are added to requests. After a change, every request contains them until there is a response.
class ClientInformationService : public rt::Object, public OOBSource, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.services.ClientInformation";
    static constexpr int API_VERSION = 2;
    static constexpr std::string_view PUSH_NOTIFICATION_DEVICE_IDENTIFIER = "deviceToken";
    static constexpr std::string_view ACCESS_TOKEN = "fbAccessToken";  // never saved on the device

    ClientInformationService(Environment& environment, SystemServices& system,
                             DeviceOnlyPersistence& persistence, OOBManager& oob, StateManager& state)
        : _environment(environment), _system(system), _persistence(persistence), _oob(oob), _state(state) {}

    const rt::Value& getIdentifier(std::string_view name) const { return _identifiers[name]; }
    void setIdentifier(std::string_view name, rt::Value);
    rt::Value getMap() const;

    rt::Value oobBuildRequest() override;
    void oobProcessResponse(const rt::Value&) override;

protected:
    void build() override;

private:
    enum class News { Untold, HandedOut, Done };

    std::string_view defaultKey() const override { return "com.vantor.gs.services.ClientInformationService"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    Environment& _environment;
    SystemServices& _system;
    DeviceOnlyPersistence& _persistence;
    OOBManager& _oob;
    StateManager& _state;
    PersistenceHandle _handle;
    rt::Value _identifiers = rt::Value::object();
    News _news = News::Untold;
};
using ClientInformation = ClientInformationService;

}  // namespace game::gs
