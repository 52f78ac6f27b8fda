#pragma once
#include "services/gs/core/Environment.h"
#include "services/gs/core/Injector.h"
#include "services/gs/state/Persistence.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

namespace CurrencyType {
constexpr std::string_view COINS = "coins";
}

namespace CurrencySource {
constexpr std::string_view LEGACY = "legacy";  // from an older economy
constexpr std::string_view SOFT = "soft";      // earned
constexpr std::string_view HARD = "hard";      // bought
}  // namespace CurrencySource

// One currency with its three sources. Every change is saved on the device. For an invalid amount or source,
// `add` throws an APIError.
class PersistableCurrency final : private Persistable {
public:
    PersistableCurrency(std::string type, const rt::Value& initialData, Persistence&);
    PersistableCurrency(const PersistableCurrency&) = delete;

    int balance(std::string_view source = {}) const;  // of all three sources, unless one is named
    void add(int amount, std::string_view source);
    bool consume(int amount);  // all or nothing: legacy first, then hard, then soft
    bool migrate(int amount);  // adds to legacy; works only once

    rt::Value data = rt::Value::object();  // data of the caller; call `save` after a change
    void save() { _persistence.persist(*this); }
    void refresh() {}
    bool wasStored() const { return _wasStored; }

private:
    std::string_view defaultKey() const override { return _key; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    std::size_t pocketOf(std::string_view source) const;

    const std::string _type, _key;
    Persistence& _persistence;
    std::array<int, 3> _pockets{};
    bool _migrated = false, _wasStored = false;
    PersistenceHandle _handle;
};
using Currency = PersistableCurrency;

// Has coins, and every currency that the "wallet" of the state or of the descriptor lists. These lists give a
// currency's first balance; after that, its own record is valid.
class PersistableWallet : public rt::Object, public Lifecycle {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.currency.Wallet";
    static constexpr std::string_view COINS_BALANCE = "coinsBalance";  // in the state: a copy of the balance

    PersistableWallet(StateManager& state, Environment& environment, MandatoryPersistence& persistence,
                      AbstractStore& store)
        : _state(state), _environment(environment), _persistence(persistence), _store(store) {}

    Currency* getCurrency(std::string_view type);
    void refresh() {}

    // Called when the backend's copy of the state, `recovered`, has been merged into this device's state.
    // `common` is the earlier state from which both have developed. The coins of `recovered` are added to
    // this device's coins. The coins of `common` are contained in both, so they are subtracted once. If
    // `common` has no COINS_BALANCE, the coins that this device gave the new player are subtracted instead.
    // Nothing changes if neither is known.
    void adoptRecoveredCoins(const rt::Value& recovered, const rt::Value& common = {});

    void onStartup() override;

private:
    // The record of coins from before there was a wallet.
    struct CoinsCurrencyV1 final : Persistable {
        std::string_view defaultKey() const override { return "com.vantor.gs.currency.CoinsCurrency"; }
        void recover(std::string_view, int, const rt::Value& blob) override { record = blob; }
        rt::Value persist(std::string_view) override;
        bool dataRecovered() const { return record.has("cl") && record.has("cf") && record.has("cp"); }

        rt::Value record;
    };

    void createCurrency(const std::string& type, const rt::Value& initialData);
    void createCoins(rt::Value initialData);
    void changeCoins(std::int64_t by);

    StateManager& _state;
    Environment& _environment;
    MandatoryPersistence& _persistence;
    AbstractStore& _store;
    bool _wentBack = false;  // the store has replaced the coins by an earlier copy
    CoinsCurrencyV1 _olderCoins;
    PersistenceHandle _olderCoinsHandle;
    std::map<std::string, Currency, std::less<>> _currencies;
};
using Wallet = PersistableWallet;

}  // namespace game::gs
