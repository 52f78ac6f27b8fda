#pragma once
#include "services/gs/state/Persistence.h"

#include <set>

namespace game {

// A registry that uses a store. If an object registers before the store is ready, it recovers its data later.
class StorePersistence : public Persistence {
public:
    explicit StorePersistence(rt::Ref<AbstractStore> store) : _store(std::move(store)) {}

    using Persistence::persist;
    PersistenceHandle registerObject(Persistable&, std::string_view key = {}) override;
    void persist(std::string_view key) override { save(registeredKey(key), {}); }
    void persistAll() override;
    void commit() override { _store->commit(); }
    void commitSoon() override { _store->commitSoon(); }
    bool isSupported() const override { return true; }

protected:
    void build() override;
    bool isOk(const std::string& key) const override { return _registry.at(key).ok; }
    void save(const std::string& key, AbstractStore::Written) override;
    void unregister(const std::string& key) override { _registry.erase(key); }

    std::string registeredKey(std::string_view key) const;
    std::vector<std::string> keys() const;
    bool isBeingSaved(const std::string& key) const { return _registry.at(key).saving; }
    AbstractStore& store() { return *_store; }

private:
    struct Registration {
        Persistable* source;
        bool ok = true;
        bool saving = false;
    };

    void recover(const std::string& key);
    void onSaveFailed(const std::string& key, const std::exception&, const AbstractStore::Written&);

    rt::Ref<AbstractStore> _store;
    std::map<std::string, Registration, std::less<>> _registry;
};

// Saves an object on the next turn of the main loop, when the calling code has finished its changes, and only
// once for several calls. When the store begins to write, it includes the saves that are still waiting.
class DelayedStorePersistence : public StorePersistence {
public:
    using StorePersistence::persist, StorePersistence::StorePersistence;
    void persist(std::string_view key) override;

protected:
    void build() override;

private:
    void savePending();

    std::set<std::string> _pending;
};

}  // namespace game
