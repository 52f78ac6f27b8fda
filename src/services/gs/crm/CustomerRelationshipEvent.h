#pragma once
#include "services/gs/popup/Popup.h"

namespace game::gs {

// What a trigger offers the player: a campaign with its popup, or several of them one after another. It
// reports by itself that its popup was seen and clicked. All other functions refer to the campaign that
// `hasNext` moved to last.
class CustomerRelationshipEvent : public rt::Object {
public:
    virtual bool hasNext() = 0;  // moves to the first campaign, then to the next; false after the last

    virtual rt::Value& data() = 0;  // the campaign's "data", live: what the game writes stays in it
    virtual rt::Ref<Popup> popup() const = 0;
    virtual std::string eventId() const = 0;
    virtual std::string trigger() const = 0;
    virtual std::string type() const = 0;
    virtual bool isOnceOnly() const = 0;  // once per player, not per run
    virtual double timeLeft() const = 0;  // whole seconds; NaN, like the next one, if it has no end
    virtual double expireAt() const = 0;  // ms since 1970

    virtual void complete() = 0;            // the player accepted the offer
    virtual rt::Value receipt() const = 0;  // same, for the manager's `complete` once the event is gone
    virtual void seen() = 0;

    // Grants the items of a promo code, {code, items}, as soon as the server has accepted it, even if the
    // popup is gone. It returns false if the player has had them before.
    using Redeemer = std::function<bool(const rt::Value& promo)>;
    virtual void onRedeemed(Redeemer) = 0;
};

}  // namespace game::gs
