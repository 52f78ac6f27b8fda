// Opening a box, without a picture
//
// A box is looked into first, then paid for, and only then drawn and granted, all within one turn and so in
// one save. What comes back has been given already: BoxRewardSequence only shows it, and a game that is
// closed meanwhile loses nothing but the show. The loot tables are never changed; what a player cannot win is
// left out of a copy.
#pragma once
#include "features/collections/BoxStoreItemVO.h"
#include "features/rewards/LootTable.h"
#include "features/store/AbstractStoreObject.h"

namespace game::BoxOpening {

constexpr std::string_view DUPLICATE_BOX = "mbox_duplicate";

LootTable tableOf(std::string_view boxId);  // without unlimited boosters, until the player knows them
bool holdsOnlyComponents(const LootTable&);
bool holdsAnything(const BoxStoreItemVO&);  // that this player can still win
bool isCoolingDown(const BoxStoreItemVO&);  // it has no price, and its next free box is not due
bool canAfford(const BoxStoreItemVO&);
AbstractStoreObject storeObjectOf(const BoxStoreItemVO&);

// What the player has read on the button. A clock that was put right since may have made a gift undue: then
// the tap opens nothing, rather than take the price.
enum class Offer { Gift, ForItsPrice };
inline Offer offerOf(const BoxStoreItemVO& box) {
    return box.isFreeNow() ? Offer::Gift : Offer::ForItsPrice;
}

// As the free gift if that is due, else for its price. None if it is empty, sold out or too dear.
std::optional<Rewards> open(const BoxStoreItemVO&, Offer = Offer::ForItsPrice);
Rewards openInTheTutorial(const BoxStoreItemVO&);  // for nothing
// Through the purchase flow, which helps a player who is short. `opened` hears of a success only.
void buy(const BoxStoreItemVO&, std::function<void(const Rewards&)> opened, Offer = Offer::ForItsPrice);

Rewards calculateRegularRewards(const BoxStoreItemVO&);  // of a box that has been paid for
Rewards calculateTutorialRewards(const BoxStoreItemVO&);
Rewards openDuplicateBox();  // nothing until the meter is full

}  // namespace game::BoxOpening
