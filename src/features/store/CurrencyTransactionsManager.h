#pragma once
#include "services/gs/state/Persistence.h"

namespace game {

// Payments made on the web: those that were granted, and those that wait for the catalogue.
class CurrencyTransactionsManager : public rt::Object, private Persistable {
public:
    static constexpr rt::Name NAME = "CurrencyTransactionsManager";
    using Id = std::string_view;

    static CurrencyTransactionsManager& instance();
    void init() {}

    bool hasTransaction(Id id) const { return transactions().has(id); }
    void addTransaction(Id id) { change({GRANTED, id}, id); }
    void removeTransaction(Id id) { change({GRANTED, id}, {}); }
    const rt::Value& transactions() const { return _record[GRANTED]; }
    void setTransactions(rt::Value all) { change({GRANTED}, std::move(all)); }

    bool hasPendingTransaction(Id id) const { return pendingTransactions().has(id); }
    void addPendingTransaction(Id id, rt::Value payment) { change({PENDING, id}, std::move(payment)); }
    void removePendingTransaction(Id id) { change({PENDING, id}, {}); }
    const rt::Value& pendingTransactions() const { return _record[PENDING]; }
    void setPendingTransactions(rt::Value all) { change({PENDING}, std::move(all)); }

private:
    static constexpr std::string_view GRANTED = "transactions", PENDING = "pendingTransactions";

    void build() override;
    void change(rt::Value::Keys path, rt::Value);
    std::string_view defaultKey() const override {
        return "com.fernlight.match.controller.CurrencyTransactionsManager";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return _record; }

    rt::Value _record;
    PersistenceHandle _handle;
};

}  // namespace game
