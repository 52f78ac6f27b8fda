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
constexpr std::string_view LEGACY = "legacy";  // carried over from an older economy
constexpr std::string_view SOFT = "soft";      // earned
constexpr std::string_view HARD = "hard";      // bought
}  // namespace CurrencySource

// One currency in its three pockets, saved on the device with every change. Bad amounts and sources throw an
// APIError, and change nothing.
class PersistableCurrency final : private Persistable {
public:
    PersistableCurrency(std::string type, const rt::Value& initialData, Persistence&);
    PersistableCurrency(const PersistableCurrency&) = delete;

    int balance(std::string_view source = {}) const;  // of all three, unless one is named
    void add(int amount, std::string_view source);
    bool consume(int amount);  // all of it or nothing: legacy first, then hard, then soft
    bool migrate(int amount);  // into legacy, once

    rt::Value data = rt::Value::object();  // the caller's own; `save` after changing it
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

// The currencies that the state's "wallet" and the descriptor's name, and always coins. A currency that was
// never stored begins as they say; from then on its own record counts.
class PersistableWallet : public rt::Object, public Lifecycle {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.currency.Wallet";
    static constexpr std::string_view COINS_BALANCE = "coinsBalance";  // the game's copy in the state

    PersistableWallet(StateManager& state, Environment& environment, MandatoryPersistence& persistence,
                      AbstractStore& store)
        : _state(state), _environment(environment), _persistence(persistence), _store(store) {}

    Currency* getCurrency(std::string_view type);
    void refresh() {}

    // After the backend's copy of the state was taken over: a new player's coins give way to those of the
    // copy. What was earned, bought or spent on this device since the `common` state still counts.
    void adoptRecoveredCoins(const rt::Value& recovered, const rt::Value& common = {});

    void onStartup() override;

private:
    // How coins were kept before there was a wallet.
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
    bool _wentBack = false;  // the store has restored an earlier copy of the coins
    CoinsCurrencyV1 _olderCoins;
    PersistenceHandle _olderCoinsHandle;
    std::map<std::string, Currency, std::less<>> _currencies;
};
using Wallet = PersistableWallet;

}  // namespace game::gs
