// When the backend offers its copy of the state
//
// It does so once, on a new device, and that may be days after the first start: the player may have come
// further here meanwhile, or not so far, and may have paid. StateRecovery makes one of the two copies.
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

constexpr std::string_view IGNORE_OFFER = "ignoreOfferedState";     // since the account was deleted
constexpr std::string_view REPLACED_STATE = "stateBeforeRecovery";  // for the help desk

// If the disk was full at the merge, the next start still has this device's copy, while the backend's copy
// already includes it. That copy says what this device had then, so only what has come since is added.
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
    gs.saveSoon();  // first: all of it reaches the disk together, or nothing does

    if (offered[DELETED_DATA].toBool()) {  // there is nothing to come back to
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
