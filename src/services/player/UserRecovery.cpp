// What happens when the backend offers its copy of the state
//
// The backend does so on a new device, possibly days after the first start, and after a return from another
// server, if the copy has changed meanwhile. By then the player may have got further here than in the copy,
// or not as far, and may have paid. StateRecovery merges the two copies.
#include "services/player/User.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"
#include "services/player/StateRecovery.h"
#include "services/player/UserCleanUp.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;

constexpr std::string_view IGNORE_OFFER = "ignoreOfferedState";     // set when the account was deleted
constexpr std::string_view REPLACED_STATE = "stateBeforeRecovery";  // for the help desk

bool isOfThisDevice(const Value& state, const Value& own) {
    return state.isObject() && state[User::INSTALL_TIMESTAMP] == own[User::INSTALL_TIMESTAMP];
}

// Returns the state from which both copies began. Normally this is the state of a new player.
//
// But the result of an earlier merge may have reached only the backend, because this device's disk was full.
// Then the merge is repeated, although the backend's copy already contains what this device had earned before
// the earlier merge. To avoid adding that progress twice, this returns the device's state from before the
// earlier merge, which the backend's copy contains as JOINED_COPY.
Value commonPartOf(const Value& own, const Value& offered) {
    const Value& joined = offered[UserCleanUp::JOINED_COPY];
    return isOfThisDevice(joined, own) ? joined : Singleton::gsDescriptor()["state0"];
}

// If the player has returned to this server, returns its copy as this device last knew it, or else nothing.
Value lastKnownCopy(const Value& own) {
    const Value copy = Singleton::gs().recover("com.vantor.gs.state.BaseState")["bs"];
    if (!isOfThisDevice(copy, own)) return {};
    if (copy.has(User::COINS_BALANCE)) return copy;
    return Value(copy).set(User::COINS_BALANCE, copy["wallet"]["coins"]["soft"]);
}

// False if the backend has gone back to an earlier copy, or has that of a device which began with one.
bool hasAllLevelsOf(const Value& lastKnown, const Value& offered) {
    return std::ranges::all_of(lastKnown["levels"].members(), [&](const auto& level) {
        return offered["levels"][level.key]["score"].toInt() >= level.value["score"].toInt();
    });
}

}  // namespace

void User::onStateRecovered(const Value& offered) {
    GS& gs = Singleton::gs();
    if (gs.recover(IGNORE_OFFER).toBool()) return gs.persist(IGNORE_OFFER, 0, false);
    if (!offered.isObject()) return;

    const Value own = gs.state(), lastKnown = lastKnownCopy(own);
    const bool hasPlayed = get(MAX_UNLOCKED_LEVEL_ID).toInt(1) > 1 || isPayer();
    if (hasPlayed) gs.persist(REPLACED_STATE, 0, own);
    gs.saveSoon();  // plans one save for all the changes below

    if (offered[DELETED_DATA].toBool()) {  // the player has deleted the account
        if (!hasPlayed) gs.edit(Value::Path(), Value::object({{"wallet", own["wallet"]}}));
        return set(COINS_BALANCE, getCurrencyBalance("coins"));
    }
    // Then this device's state replaces the backend's, as it does while the player stays with one server.
    if (!hasAllLevelsOf(lastKnown, offered)) return;

    const Value common = lastKnown.isObject() ? lastKnown : commonPartOf(own, offered);
    const auto kind =
        lastKnown.isObject() ? StateRecovery::Common::LastKnown : StateRecovery::Common::Beginning;
    gs.edit(Value::Path(),
            StateRecovery::merge({own, offered, common}, kind).set(UserCleanUp::JOINED_COPY, own));
    gs.wallet().adoptRecoveredCoins(offered, common);
    set(COINS_BALANCE, getCurrencyBalance("coins"));
    bus().send(NotificationType::STATE_RECOVER_COMPLETED);
}

}  // namespace game
