// STAND-IN
#pragma once
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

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
