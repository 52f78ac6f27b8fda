// How an object survives a restart
//
// The object is a Persistable, and has a handle for its registration:
//
//     _handle = Singleton::gs().persistence().registerObject(*this);    // calls recover, if there is a save
//     ...
//     Singleton::gs().persistence().persist(*this);                     // after every change
//
// The registry wraps the result of `persist` as {v: version, d: data} and hands it to the store, which writes
// it later. The registration ends with its handle.
#pragma once
#include "services/gs/core/APIError.h"
#include "services/gs/state/AbstractStore.h"

namespace game {

class Persistence;

class Persistable {
public:
    virtual std::string_view defaultKey() const = 0;  // never change it, because saved data are found by it
    virtual int persistableVersion() const { return 0; }
    virtual void recover(std::string_view key, int storedVersion, const rt::Value& blob) = 0;
    virtual rt::Value persist(std::string_view key) = 0;

protected:
    ~Persistable() = default;
};

class PersistenceHandle {
public:
    PersistenceHandle() = default;
    PersistenceHandle(Persistence& registry, std::string key) : _registry(registry), _key(std::move(key)) {}
    PersistenceHandle(PersistenceHandle&&) = default;
    PersistenceHandle& operator=(PersistenceHandle) noexcept;
    ~PersistenceHandle();

    const std::string& key() const { return _key; }
    bool ok() const;  // once a recovery or a save has failed, this stays false

    // Both throw an APIError after `unregister`.
    void persist(AbstractStore::Written = {});  // to the store at once; callback runs after the disk write
    void unregister();

private:
    Persistence& registry(std::string_view operation) const;

    rt::Weak<Persistence> _registry;
    std::string _key;
};

class Persistence : public rt::EventDispatcher {
public:
    static constexpr rt::Message<std::string> ERROR{"error"};  // an object could not be saved to the store

    // Throws an APIError if the key is taken.
    [[nodiscard]] virtual PersistenceHandle registerObject(Persistable&, std::string_view key = {}) = 0;

    // These throw an APIError if the key is not registered.
    virtual void persist(std::string_view key) = 0;
    void persist(const Persistable& source) { persist(source.defaultKey()); }
    virtual void persistAll() = 0;

    virtual void commit() = 0;
    virtual void commitSoon() { commit(); }
    virtual bool isSupported() const = 0;

protected:
    friend class PersistenceHandle;
    virtual bool isOk(const std::string& key) const = 0;
    virtual void save(const std::string& key, AbstractStore::Written) = 0;
    virtual void unregister(const std::string& key) = 0;
};

using MandatoryPersistence = Persistence;   // for data that every platform saves
using DeviceOnlyPersistence = Persistence;  // for data that a web page does not save

// The names under which the client's services request a registry.
namespace gs {
struct Mandatory {
    using Service = MandatoryPersistence;
    static constexpr std::string_view SERVICE = "com.vantor.gs.persist.MandatoryPersistence";
};
struct DeviceOnly {
    using Service = DeviceOnlyPersistence;
    static constexpr std::string_view SERVICE = "com.vantor.gs.persist.DeviceOnlyPersistence";
};
}  // namespace gs

// Saves nothing.
class NullPersistence : public Persistence {
public:
    using Persistence::persist;
    PersistenceHandle registerObject(Persistable&, std::string_view key = {}) override;
    void persist(std::string_view) override {}
    void persistAll() override {}
    void commit() override {}
    bool isSupported() const override { return false; }

protected:
    bool isOk(const std::string&) const override { return true; }
    void save(const std::string&, AbstractStore::Written) override {}
    void unregister(const std::string&) override {}
};

}  // namespace game
