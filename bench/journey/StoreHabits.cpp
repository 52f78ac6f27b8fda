// The traveller fetches the day's chest from the store, watches one video for its gems, and spends no money.
#include "Traveller.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"
#include "services/player/User.h"

namespace journey {
namespace {

using Store = game::StoreScreenController;

bool theChestIsReady() {
    return Store::shouldShowFreeBox() &&
           Store::millisecondsUntilFreeBox(game::StoreManager::FREE_BOX_ID) <= 0;
}

bool fetchTheChest(Traveller& player) {
    if (!theChestIsReady()) return false;
    if (!player.visit("free_box/purchaseButton")) return player.visit("storeTab");
    player.today.chests += !theChestIsReady();
    return true;
}

int gems() {
    return game::Singleton::user().getCurrencyBalance(game::StoreManager::URANIUM);
}

bool watchAVideo(Traveller& player) {
    constexpr double SCROLLING_SECONDS = 3;
    if (player.today.videos > 0 ||
        !game::Singleton::adVideoManager().adLevelGateReached(game::IronSourceManager::URANIUM_ZONE_KEY) ||
        !player.visitOnceADay("uraniumHud"))
        return false;
    player.wait(SCROLLING_SECONDS);
    const int before = gems();
    if (!player.visit("uranium_ad/uraniumButton")) return true;  // something else has opened
    if (!player.waitFor("AdvertPoster/done")) return true;       // no video is available now
    player.notice("AdvertPoster");
    player.press("AdvertPoster/done");
    if (!player.waitUntil([before] { return gems() > before; }))
        throw std::runtime_error("a video has not paid its gems");
    ++player.today.videos;
    return true;
}

bool leaveTheStore(Traveller& player) {
    return player.shows("StoreScreen") && player.visit("dioramaTab/button");
}

const Habit HABITS[] = {
    {Urge::Now, [](Traveller& player) { return player.pressIfReachable("AdvertPoster/done"); }},
    {Urge::Visit, fetchTheChest},
    {Urge::Visit, watchAVideo},
    {Urge::Play, leaveTheStore},
    {"RevampStorePopup", [](Traveller& player) { return player.dismiss(); }}};

}  // namespace
}  // namespace journey
