// STAND-IN
#pragma once
#include "runtime/core/Object.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"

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

// Which payments were granted and which wait; saved with the player's state, and so together with their
// goods.
class CurrencyTransactionsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CurrencyTransactionsManager";

    void init() {}
    bool hasTransaction(std::string_view id) const { return record()["granted"].has(id); }
    void addTransaction(std::string_view id) {
        rt::Value pending = pendingTransactions();
        pending.remove(id);
        Singleton::gs().edit({KEY, "pending"}, pending);
        Singleton::gs().edit({KEY, "granted", id}, true);
    }
    void addPendingTransaction(std::string_view id, rt::Value payment) {
        Singleton::gs().edit({KEY, "pending", id}, std::move(payment));
    }
    const rt::Value& pendingTransactions() const { return record()["pending"]; }

private:
    static constexpr std::string_view KEY = "currencyTransactions";
    static const rt::Value& record() { return Singleton::gs().state()[KEY]; }
};

}  // namespace game
