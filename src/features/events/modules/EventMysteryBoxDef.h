#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Boxes for the event's own currency; what is left of it is traded in at the end. No level counts.
struct EventMysteryBoxDef : EventModule {
    rt::Value boxStoreObject;
    std::string currency, currencyAsset;
    std::string lootTable;
    double recycleStartDate = 0, recycleEndDate = 0;
    std::string recycleCurrencyTarget, recycleCurrencyAsset;
    double recycleExchangeRate = 0;

    bool canPurchase() const;
    bool canTradeOut(double now) const;  // it is the time for it, and there is something to trade

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override { return false; }

    static const rt::FieldList& fields();
};

}  // namespace game
