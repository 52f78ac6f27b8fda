#pragma once
#include "data/Record.h"
#include "runtime/clock/TimeSource.h"

namespace game {

// One slot of the store of boxes: an entry of "store" in "LootConfig". A slot may rotate through several
// boxes. A box has the id of its loot table.
struct BoxStoreItemVO {
    std::string box_id;  // one id, or several: "a, b"
    std::vector<std::string> box_ids;
    int store_position = 0;
    int quantity_rolled = 0;
    int price = 0;
    std::string currency_type, currency_asset;
    double timer = 0;      // hours for which a box is offered
    double give_free = 0;  // hours between two free boxes
    std::string promo_tag, promo_tag_asset;
    int purchase_limit = 0;
    std::string custom_icon;
    bool enabled = false;
    std::string userstate = "all";
    std::string game_store_name, game_store_desc, box_asset;
    std::string sort_order;  // sorted as text
    std::string rarity;      // offered only while the player lacks components of this rarity
    std::vector<std::string> eventsType;

    // ---- for this player, now ----
    std::string currentBoxId() const;
    rt::Milliseconds now() const;  // the server's time if known; for StoreManager::FREE_BOX_ID, the device's
    rt::Milliseconds timerEnd() const;
    rt::Milliseconds nextFreeAt() const;
    bool isFreeNow() const { return give_free > 0 && nextFreeAt() <= now(); }
    bool awaitsFreeBox() const { return give_free > 0 && !isFreeNow(); }
    int boxesLeft() const;  // of a slot with a `purchase_limit`
    bool isVip() const { return userstate == "vip"; }
    bool isUnique() const { return currentBoxId().find("unique") != std::string::npos; }

    void restartTimer() const;
    void takeFreeBox() const;
    void rotateIfExpired() const;

    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

}  // namespace game
