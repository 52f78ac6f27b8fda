#pragma once
#include "services/gs/net/AsyncOpHelper.h"
#include "services/gs/net/ServerInformation.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

namespace DisplayEvent {
constexpr rt::Message<> DISPLAY_CHANGE{"vantorIdDisplayChange"};
}

// This player's name, picture and data, as other players see them. The last response is saved on the device.
class AsyncOpDisplayManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.display.DisplayManager";

    AsyncOpDisplayManager(AsyncOpManager& operations, SystemServices& system, ServerInformation& server,
                          StateManager& state, DeviceOnlyPersistence& persistence)
        : _operations(operations), _system(system), _server(server), _state(state),
          _persistence(persistence) {}

    std::string displayName() const;  // empty until the server has sent a name or an alias
    std::string displayImage() const;
    rt::Value displayData() const { return _profile["d"].isObject() ? _profile["d"] : rt::Value::object(); }

    // These functions pass the whole profile to `success`: {n: name, i: address of the picture, d: data}.
    void refreshDisplay(Success, Failure);
    void changeDisplayName(std::string_view name, Success, Failure);
    void changeDisplayImage(std::string_view url, Success, Failure);
    void changeDisplayData(rt::Value data, Success, Failure);
    void changeDisplay(std::string_view name, std::string_view url, rt::Value data, Success, Failure);

    void getDisplayInfo(const std::vector<std::string>& ids, Success, Failure);  // {info: {id: profile}}

protected:
    void build() override;

private:
    // Profiles once belonged to the identity manager, and are still saved under its name.
    std::string_view defaultKey() const override { return "com.vantor.gs.id::AsyncOpIdentityManager"; }
    int persistableVersion() const override { return 2; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return _profile; }

    void change(const std::string& operation, rt::Value params, Success, Failure);

    AsyncOpManager& _operations;
    SystemServices& _system;
    ServerInformation& _server;
    StateManager& _state;
    DeviceOnlyPersistence& _persistence;
    PersistenceHandle _handle;
    rt::Value _profile = rt::Value::object();
};
using DisplayManager = AsyncOpDisplayManager;

}  // namespace game::gs
