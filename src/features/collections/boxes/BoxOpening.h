// Opening a box, without anything on the screen
//
// First we check that the box contains anything for this player, then they pay, and only then are the prizes
// drawn and granted, all within one turn and so in one save. The returned prizes are already granted:
// BoxRewardSequence only shows them, and if the game is closed meanwhile, nothing is lost. The loot tables
// are never changed; what a player cannot win is left out of a copy.
#pragma once
#include "features/collections/BoxStoreItemVO.h"
#include "features/rewards/LootTable.h"
#include "features/store/AbstractStoreObject.h"

namespace game::BoxOpening {

constexpr std::string_view DUPLICATE_BOX = "mbox_duplicate";

LootTable tableOf(std::string_view boxId);  // without unlimited boosters until the player's level allows them
bool holdsOnlyComponents(const LootTable&);
bool holdsAnything(const BoxStoreItemVO&);  // true if this player can still win something
bool isCoolingDown(const BoxStoreItemVO&);  // true for a box without a price until the next free one is due
bool canAfford(const BoxStoreItemVO&);
AbstractStoreObject storeObjectOf(const BoxStoreItemVO&);

// What the button offered. If the clock was corrected since and the free gift is no longer due, the tap opens
// nothing instead of charging the price.
enum class Offer { Gift, ForItsPrice };
inline Offer offerOf(const BoxStoreItemVO& box) {
    return box.isFreeNow() ? Offer::Gift : Offer::ForItsPrice;
}

// Opens the box: free of charge if its free gift is due, otherwise for its price. Returns none if the box is
// empty, sold out or unaffordable, or if the button offered a gift that is no longer due.
std::optional<Rewards> open(const BoxStoreItemVO&, Offer = Offer::ForItsPrice);
Rewards openInTheTutorial(const BoxStoreItemVO&);  // free of charge
// Opens the box through the purchase flow, which shows a store if the player has too little. `opened` runs
// only on success.
void buy(const BoxStoreItemVO&, std::function<void(const Rewards&)> opened, Offer = Offer::ForItsPrice);

Rewards calculateRegularRewards(const BoxStoreItemVO&);  // the prizes of a box that has been paid for
Rewards calculateTutorialRewards(const BoxStoreItemVO&);
Rewards openDuplicateBox();  // empty unless the meter is full

}  // namespace game::BoxOpening
