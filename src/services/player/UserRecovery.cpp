// What happens when the backend offers its copy of the state
//
// The backend does so once, on a new device, possibly days after the first start. Meanwhile the player may
// have got further here than in the copy, or not as far, and may have paid. StateRecovery merges the two
// copies.
#include "services/player/User.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"
#include "services/player/StateRecovery.h"
#include "services/player/UserCleanUp.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view IGNORE_OFFER = "ignoreOfferedState";     // set when the account was deleted
constexpr std::string_view REPLACED_STATE = "stateBeforeRecovery";  // for the help desk

// Returns the state from which both copies began. Normally this is the state of a new player.
//
// But the result of an earlier merge may have reached only the backend, because this device's disk was full.
// Then the merge is repeated, although the backend's copy already contains what this device had earned before
// the earlier merge. To avoid adding that progress twice, this returns the device's state from before the
// earlier merge, which the backend's copy contains as JOINED_COPY.
Value commonPartOf(const Value& own, const Value& offered) {
    const Value& joined = offered[UserCleanUp::JOINED_COPY];
    const bool isThisDevices =
        joined.isObject() && joined[User::INSTALL_TIMESTAMP] == own[User::INSTALL_TIMESTAMP];
    return isThisDevices ? joined : Singleton::gsDescriptor()["state0"];
}

}  // namespace

void User::onStateRecovered(const Value& offered) {
    GS& gs = Singleton::gs();
    if (gs.recover(IGNORE_OFFER).toBool()) return gs.persist(IGNORE_OFFER, 0, false);
    if (!offered.isObject()) return;

    const Value own = gs.state();
    const bool hasPlayed = get(MAX_UNLOCKED_LEVEL_ID).toInt(1) > 1 || isPayer();
    if (hasPlayed) gs.persist(REPLACED_STATE, 0, own);
    gs.saveSoon();  // plans one save for all the changes below

    if (offered[DELETED_DATA].toBool()) {  // the player has deleted the account
        if (!hasPlayed) gs.edit(Value::Path(), Value::object({{"wallet", own["wallet"]}}));
        return set(COINS_BALANCE, getCurrencyBalance("coins"));
    }
    const Value common = commonPartOf(own, offered);
    gs.edit(Value::Path(), StateRecovery::merge({own, offered, common}).set(UserCleanUp::JOINED_COPY, own));
    gs.wallet().adoptRecoveredCoins(offered, common);
    set(COINS_BALANCE, getCurrencyBalance("coins"));
    bus().send(NotificationType::STATE_RECOVER_COMPLETED);
}

}  // namespace game
