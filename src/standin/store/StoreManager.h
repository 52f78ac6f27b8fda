#pragma once
#include "config/BootstrapConfig.h"
#include "runtime/core/Object.h"

#include <set>
#include <vector>

namespace game {

struct CurrencyStoreObject {
    std::string sku;
    int timesBought = 0;

    void buy() { ++timesBought; }
};

// A store whose shelves hold only what "StoreItemsConfig" sells for coins.
class StoreManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreManager";

    void init() {}
    std::vector<CurrencyStoreObject>& getStoreItems(std::string_view /*type*/) { return _items; }
    // {type, name, amount, cost, rewards}; absent if there is none.
    rt::Value getStoreItem(std::string_view type, std::string_view name) const {
        rt::Value item = BootstrapConfig::getConfig("StoreItemsConfig")[type][name];
        return item.isObject() ? item.set("type", type).set("name", name) : item;
    }

private:
    std::vector<CurrencyStoreObject> _items;
};

// The payments of this run.
class CurrencyTransactionsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CurrencyTransactionsManager";

    void init() {}
    bool hasTransaction(const std::string& id) const { return _granted.contains(id); }
    void addTransaction(const std::string& id) {
        _granted.insert(id);
        _pending.remove(id);
    }
    void addPendingTransaction(std::string_view id, rt::Value payment) {
        _pending.set(id, std::move(payment));
    }
    const rt::Value& pendingTransactions() const { return _pending; }

private:
    std::set<std::string> _granted;
    rt::Value _pending;
};

}  // namespace game
