// When the backend offers its copy of the state
//
// It does so once, on a new device, and that may be days after the first start. So the copy is taken only if
// the player has not come further here meanwhile, and what was paid for here is carried over into it.
#include "services/player/User.h"

#include "data/Log.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view IGNORE_OFFER = "ignoreOfferedState";     // since the account was deleted
constexpr std::string_view REPLACED_STATE = "stateBeforeRecovery";  // for the help desk

int progressIn(const Value& state) {
    return state[User::DELETED_DATA].toBool() ? 1 : state[User::MAX_UNLOCKED_LEVEL_ID].toInt(1);
}

// Numbers become the larger of the two, and what only `own` has is added.
Value richerOf(const Value& own, Value offered) {
    if (own.isNumber() && offered.isNumber()) return own.toDouble() > offered.toDouble() ? own : offered;
    if (offered.isNothing()) return own;
    for (const auto& [key, member] : own.members()) offered.set(key, richerOf(member, offered[key]));
    return offered;
}

Value withBoughtGoods(Value offered, const Value& own) {
    for (const User::Text key :
         {"wallet", "uranium", "boosters", "pregameBoosters", "unlimitedBoosters", "purchases", "bundles",
          "currencyTransactions", "lastPurchaseTimestamp", "claims"})  // with the prizes go their marks
        offered.set(key, richerOf(own[key], offered[key]));
    return offered;
}

}  // namespace

void User::onStateRecovered(const Value& offered) {
    GS& gs = Singleton::gs();
    if (gs.recover(IGNORE_OFFER).toBool()) return gs.persist(IGNORE_OFFER, 0, false);
    if (!offered.isObject()) return;

    const Value own = gs.state();
    if (progressIn(own) > progressIn(offered)) {
        return rt::getLogger("User").info("The backend's copy ends at level %d, this device at %d: it stays",
                                          progressIn(offered), progressIn(own));
    }
    if (progressIn(own) > 1) gs.persist(REPLACED_STATE, 0, own);
    const bool wasDeleted = offered[DELETED_DATA].toBool();
    Value taken = wasDeleted ? Value::object({{"wallet", own["wallet"]}}) : offered;
    if (isPayer()) taken = withBoughtGoods(taken, own);

    for (const auto& [key, value] : own.members()) set({key}, {});
    for (const auto& [key, value] : taken.members()) set({key}, value);
    gs.wallet().adoptRecoveredCoins();
    set(COINS_BALANCE, getCurrencyBalance("coins"));
    gs.saveSoon();
    if (!wasDeleted) Singleton::notificationDispatcher().send(NotificationType::STATE_RECOVER_COMPLETED);
}

}  // namespace game
