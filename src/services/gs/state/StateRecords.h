// The state manager's data, in three records that are always saved together.
#pragma once
#include "services/gs/state/Persistence.h"

namespace game::gs {

struct LocalState final : Persistable {
    std::string_view defaultKey() const override { return "com.vantor.gs.state.LocalState"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    rt::Value state;
    std::string socialId;
    std::string stateVersion;  // the version that the backend last confirmed
    bool isSocialIdDirty = false;
};

struct BaseState final : Persistable {
    std::string_view defaultKey() const override { return "com.vantor.gs.state.BaseState"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    rt::Value state = rt::Value::object();  // the presumed contents of the backend's copy
    bool serverIsSocialConnected = false;
};

struct ServerUpdateState final : Persistable {
    std::string_view defaultKey() const override { return "com.vantor.gs.state.ServerUpdateState"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    bool sendFullUpdate = false;
    rt::Value stateDataSending = nullptr;  // a delta or the whole state, until the backend has confirmed it
    std::uint32_t requestCounter = 0;
};

}  // namespace game::gs
