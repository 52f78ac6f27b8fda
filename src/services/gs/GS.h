// STAND-IN
#pragma once
#include "services/gs/state/Persistence.h"

namespace game {

class FileStore;

// The game-services client without a server: the player's state and all records stay in the device's store.
class GS : public rt::EventDispatcher, private Persistable {
public:
    static constexpr rt::Name NAME = "GS";
    static constexpr rt::Message<> CONFIG_CHANGE{"gsConfigChange"};
    static constexpr rt::Message<> STATE_CHANGE{"gsStateChange"};
    static constexpr rt::Message<> STORAGE_LOW = AbstractStore::STORAGE_LOW;
    static constexpr rt::Message<> STORAGE_FAILURE = AbstractStore::STORAGE_FAILURE;
    static constexpr rt::Message<> STORAGE_DAMAGED{"gsStorageDamaged"};
    static constexpr std::string_view FRESH_START_MARKER = "reset.data";

    // Throws a LoadError for a descriptor that it cannot use; `ready` is called on a later turn. Until then
    // nothing is read from the device or written to it.
    void init(const rt::Value& descriptor, rt::Function<void(bool started)> ready);

    const rt::Value& state() const { return _state; }
    void edit(rt::Value::Path, rt::Value);
    void edit(rt::Value::Keys path, rt::Value value) { edit(rt::Value::Path(path), std::move(value)); }
    void saveSoon();  // all that has changed, as soon as this turn is over

    const rt::Value& config() const { return _config; }  // document name -> its delta
    void setConfig(rt::Value);

    const rt::Value& getIdentifier(std::string_view name) const { return recover(IDENTIFIERS)["i"][name]; }
    void setIdentifier(std::string_view name, rt::Value);
    std::string clientId() const { return getIdentifier("clientId").toString(); }

    // Records that stay on this device: of objects that register, or plain ones by their key.
    Persistence& persistence() { return *_persistence; }
    const rt::Value& recover(std::string_view key) const;
    void persist(std::string_view key, int version, rt::Value data);

    // What was found since this was last asked, mostly before anybody could listen. Lost: the state is gone.
    std::optional<StorageDamage> takeStorageDamage() { return std::exchange(_damage, std::nullopt); }

    rt::Value debug(std::string_view flag, rt::Value value = true) { return _debug->setDebug(flag, value); }
    rt::EventDispatcher& serverEvents() { return *_serverEvents; }

protected:
    void build() override;
    void ending() override;

private:
    static constexpr std::string_view IDENTIFIERS = "com.vantor.gs.services.ClientInformationService";

    std::string_view defaultKey() const override { return "com.vantor.gs.state.LocalState"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::Value::object({{"s", _state}}); }
    void finishFreshStart();

    rt::Ref<Debug> _debug = rt::make<Debug>();
    rt::Ref<FileStore> _store;
    rt::Ref<Persistence> _persistence;
    PersistenceHandle _handle;
    rt::Value _state = rt::Value::object();
    rt::Value _config;
    rt::Value _recordsBeforeInit;
    std::optional<StorageDamage> _damage;
    rt::Ref<rt::EventDispatcher> _serverEvents = rt::make<rt::EventDispatcher>();
};

}  // namespace game
