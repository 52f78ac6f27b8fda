// The traveller fetches the day's chest from the store. He spends no money.
#include "Traveller.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"

namespace journey {
namespace {

using Store = game::StoreScreenController;

bool fetchTheChest(Traveller& player) {
    if (!Store::shouldShowFreeBox() || Store::millisecondsUntilFreeBox(game::StoreManager::FREE_BOX_ID) > 0)
        return false;
    return player.pressIfReachable("free_box/purchaseButton") || player.visit("storeTab");
}

bool leaveTheStore(Traveller& player) {
    return player.shows("StoreScreen") && player.visit("dioramaTab/button");
}

const Habit HABITS[] = {{Urge::Visit, fetchTheChest}, {Urge::Play, leaveTheStore}};

}  // namespace
}  // namespace journey
