#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Boxes that cost the event's own currency. At the end the player can exchange what is left of it. The event
// ignores levels.
struct EventMysteryBoxDef : EventModule {
    rt::Value boxStoreObject;
    std::string currency, currencyAsset;
    std::string lootTable;
    double recycleStartDate = 0, recycleEndDate = 0;
    std::string recycleCurrencyTarget, recycleCurrencyAsset;
    double recycleExchangeRate = 0;

    bool canPurchase() const;
    bool canTradeOut(double now) const;  // true around the event's end, if there is currency left

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override { return false; }

    static const rt::FieldList& fields();
};

}  // namespace game
