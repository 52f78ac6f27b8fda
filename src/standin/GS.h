#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

// The game-services client without a server: the player's state and records live in one file.
class GS : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GS";
    static constexpr rt::Message<> CONFIG_CHANGE{"gsConfigChange"};
    static constexpr rt::Message<> STORAGE_LOW{"gsStorageLow"};

    // Throws a LoadError for a descriptor that it cannot use; `ready` is called on a later turn.
    void init(const rt::Value& descriptor, rt::Function<void(bool started)> ready);

    const rt::Value& state() const { return _saved["state"]; }
    void edit(rt::Value::Path, rt::Value);
    void edit(rt::Value::Keys path, rt::Value value) { edit(rt::Value::Path(path), std::move(value)); }

    const rt::Value& config() const { return _config; }  // document name -> its delta
    void setConfig(rt::Value);

    const rt::Value& getIdentifier(std::string_view name) const { return _saved["identifiers"][name]; }
    void setIdentifier(std::string_view name, rt::Value);
    std::string clientId() const { return getIdentifier("clientId").toString(); }

    // Records that stay on this device.
    const rt::Value& recover(std::string_view key) const { return _saved["records"][key]["d"]; }
    void persist(std::string_view key, int version, rt::Value data);

    rt::EventDispatcher& serverEvents() { return *_serverEvents; }

private:
    void save();

    rt::Value _saved;
    rt::Value _config;
    rt::Ref<rt::EventDispatcher> _serverEvents = rt::make<rt::EventDispatcher>();
    bool _inited = false;
};

}  // namespace game
