#include "services/gs/state/Wallet.h"

#include "services/gs/core/Logger.h"
#include "services/gs/net/ClassFactory.h"

namespace game::gs {
namespace {

using rt::Value;
using namespace CurrencySource;

constexpr Logger LOG = getLogger("com.vantor.gs.currency.PersistableCurrency");
constexpr Logger AUDIT = getLogger("audit.currency");
const Injectable<PersistableWallet, StateManager, Environment, Mandatory, AbstractStore> CLASS{
    "com.vantor.gs.currency.PersistableWallet"};

constexpr std::string_view SOURCES[] = {LEGACY, HARD, SOFT};  // in the order in which they are spent
constexpr std::string_view STARTING_COINS = "startingCoins";  // the coins that a new player got

int capped(std::int64_t amount) {
    return int(std::clamp<std::int64_t>(amount, 0, INT32_MAX));
}

std::int64_t totalOf(const Value& pockets) {
    std::int64_t total = 0;
    for (const std::string_view source : SOURCES) total += pockets[source].toInt();
    return total;
}

struct UpdateCurrencyOp : SyncOp {
    void execute(Value& state, const Value& params, SyncOpServices&) override {
        if (params["currencies"].isObject() && !state.has("currencies"))
            state.set("currencies", Value::object());
        for (const auto& [type, currency] : params["currencies"].members())
            state.set({"currencies", type}, currency);
    }
};
const OpClasses<SyncOp>::Entry UPDATE_CURRENCY{"com.vantor.gs.currency.UpdateCurrencyOp",
                                               [] { return std::make_unique<UpdateCurrencyOp>(); }};

}  // namespace

// ---- one currency ----

PersistableCurrency::PersistableCurrency(std::string type, const Value& initialData, Persistence& persistence)
    : _type(std::move(type)), _key("currency_" + _type), _persistence(persistence) {
    recover(_key, 0, initialData);
    _wasStored = false;
    _handle = _persistence.registerObject(*this);
}

void PersistableCurrency::recover(std::string_view, int, const Value& blob) {
    for (const std::string_view source : SOURCES) _pockets[pocketOf(source)] = capped(blob[source].toInt64());
    _migrated = blob["m"].toBool();
    data = blob["d"].isObject() ? blob["d"] : Value::object();
    _wasStored = true;
}

Value PersistableCurrency::persist(std::string_view) {
    Value record = Value::object({{"m", _migrated}, {"d", data}});
    for (const std::string_view source : SOURCES) record.set(source, balance(source));
    return record;
}

std::size_t PersistableCurrency::pocketOf(std::string_view source) const {
    const auto* found = std::ranges::find(SOURCES, source);
    if (found == std::end(SOURCES))
        throw APIError("Invalid currency source '%s' for type '%s'", source, _type);
    return std::size_t(found - SOURCES);
}

int PersistableCurrency::balance(std::string_view source) const {
    return source.empty() ? capped(std::int64_t(_pockets[0]) + _pockets[1] + _pockets[2])
                          : _pockets[pocketOf(source)];
}

void PersistableCurrency::add(int amount, std::string_view source) {
    if (amount <= 0) throw APIError("trying to add an invalid amount: %d (%s)", amount, source);
    if (source == LEGACY) throw APIError("use 'migrate' method to modify legacy balance");
    int& pocket = _pockets[pocketOf(source)];
    const int before = std::exchange(pocket, capped(std::int64_t(pocket) + amount));
    save();
    AUDIT.info("add(%s, %s, %s, %s, %s)", source, _type, before, amount, pocket);
}

bool PersistableCurrency::consume(int amount) {
    if (amount < 0 || amount > balance()) {
        LOG.warn("not enough balance to consume (%d, %d)", amount, balance());
        return false;
    }
    std::string steps;
    for (const std::string_view source : SOURCES) {
        int& pocket = _pockets[pocketOf(source)];
        const int taken = std::min(amount, pocket);
        if (taken == 0) continue;
        steps += gs::sprintf("%s[%s, %s, %s, %s, %s]", steps.empty() ? "" : ",", source, _type, pocket,
                             amount, pocket - taken);
        pocket -= taken;
        amount -= taken;
    }
    save();
    AUDIT.info("consume(%s)", steps);
    return true;
}

bool PersistableCurrency::migrate(int amount) {
    if (_migrated) return false;
    if (balance(LEGACY) > 0) {
        LOG.error("wrong migration state");
        return false;
    }
    if (amount <= 0) {
        LOG.warn("trying to migrate an invalid amount: %d", amount);
        return false;
    }
    _pockets[pocketOf(LEGACY)] = amount;
    _migrated = true;
    save();
    AUDIT.info("migrate(%s)", amount);
    return true;
}

// ---- the wallet ----

Value PersistableWallet::CoinsCurrencyV1::persist(std::string_view) {
    return dataRecovered() ? record : Value::object({{"evaluated", true}});
}

Currency* PersistableWallet::getCurrency(std::string_view type) {
    onStartup();
    const auto found = _currencies.find(type);
    return found == _currencies.end() ? nullptr : &found->second;
}

void PersistableWallet::onStartup() {
    if (!_currencies.empty()) return;
    for (const Value& named : {_state.userState()["wallet"], _environment.startupInfo()["state0"]["wallet"]})
        for (const auto& [type, initialData] : named.members()) createCurrency(type, initialData);
    createCurrency(std::string(CurrencyType::COINS), {});

    on(_state, GSStateEvent::RECOVERED_INTERNAL, [this] {
        Currency& coins = *getCurrency(CurrencyType::COINS);
        if (_state.isRecoveryCompleted() && coins.data.remove(STARTING_COINS)) coins.save();
    });
}

void PersistableWallet::createCurrency(const std::string& type, const Value& initialData) {
    if (_currencies.contains(type)) return;
    if (type == CurrencyType::COINS) return createCoins(initialData);
    _currencies.try_emplace(type, type, initialData, _persistence);
}

// If no Currency of coins was saved yet, it begins with the balance of CoinsCurrencyV1, else with the state's
// "coinsBalance", else with the "wallet", which is no longer updated.
void PersistableWallet::createCoins(Value initialData) {
    const Value known = _state.userState()[COINS_BALANCE];
    if (known.isNumber() && known != totalOf(initialData)) initialData = Value().set(SOFT, known);

    _olderCoinsHandle = _persistence.registerObject(_olderCoins);
    const Value& older = _olderCoins.record;
    if (_olderCoins.dataRecovered())
        initialData = Value().set(LEGACY, older["cl"]).set(SOFT, older["cf"]).set(HARD, older["cp"]);

    rt::Scope reading{*this};
    reading.on(_store, AbstractStore::DAMAGED, [this] { _wentBack = true; });
    const std::string type(CurrencyType::COINS);
    Currency& coins = _currencies.try_emplace(type, type, initialData, _persistence).first->second;
    reading.end();
    if (_wentBack && known.isNumber()) changeCoins(known.toInt64() - coins.balance());
    if (!coins.wasStored() && !_olderCoins.dataRecovered() && !known.isNumber() &&
        !_state.isRecoveryCompleted())
        coins.data.set(STARTING_COINS, coins.balance());
}

// If the player had never earned or spent a coin, the backend's copy has no "coinsBalance", but only the
// "wallet" of a new player.
void PersistableWallet::adoptRecoveredCoins(const Value& recovered, const Value& common) {
    Currency& coins = *getCurrency(CurrencyType::COINS);
    const Value& known = common[COINS_BALANCE];
    const Value starting = known.isNumber() ? known : coins.data[STARTING_COINS];
    const Value pockets = recovered["wallet"][CurrencyType::COINS];
    const bool hasBalance = recovered[COINS_BALANCE].isNumber();
    if ((!hasBalance && !pockets.isObject()) || (!coins.data.remove(STARTING_COINS) && !known.isNumber()))
        return;
    const std::int64_t theirs = hasBalance ? recovered[COINS_BALANCE].toInt64() : totalOf(pockets);
    changeCoins(capped(theirs) - capped(starting.toInt64()));
}

void PersistableWallet::changeCoins(std::int64_t by) {
    Currency& coins = *getCurrency(CurrencyType::COINS);
    if (by > 0)
        coins.add(capped(by), SOFT);
    else
        coins.consume(std::min(capped(-by), coins.balance()));
}

}  // namespace game::gs
