#pragma once
#include "services/gs/popup/Popup.h"

namespace game::gs {

// What a trigger offers to the player: a campaign with its popup, or several of them one after another. A
// popup that is seen or clicked is reported automatically. `hasNext` moves to the next campaign, and the
// other functions are about that campaign.
class CustomerRelationshipEvent : public rt::Object {
public:
    virtual bool hasNext() = 0;  // moves to the first campaign, then to the next; false after the last

    virtual rt::Value& data() = 0;  // the campaign's "data"; the game's changes to it are kept
    virtual rt::Ref<Popup> popup() const = 0;
    virtual std::string eventId() const = 0;
    virtual std::string trigger() const = 0;
    virtual std::string type() const = 0;
    virtual bool isOnceOnly() const = 0;  // once for each player, not for each run
    virtual double timeLeft() const = 0;  // whole seconds; like `expireAt`, NaN if the offer has no end
    virtual double expireAt() const = 0;  // milliseconds since 1970

    virtual void complete() = 0;            // the player has accepted the offer
    virtual rt::Value receipt() const = 0;  // for the manager's `complete`, after this object has ended
    virtual void seen() = 0;                // only for an offer that is shown without its popup

    // Grants the items of a promo code, {code, items}, as soon as the server has accepted the code, even if
    // the popup has closed. Returns false if the player has already had them.
    using Redeemer = std::function<bool(const rt::Value& promo)>;
    virtual void onRedeemed(Redeemer) = 0;
};

}  // namespace game::gs
