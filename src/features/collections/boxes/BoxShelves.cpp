#include "features/collections/boxes/BoxShelves.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxResetManager.h"
#include "features/events/EventManager.h"
#include "features/store/SubscriptionManager.h"
#include "services/player/User.h"

namespace game::BoxShelves {
namespace {

bool isInItsTime(const BoxStoreItemVO& box) {
    if (box.timer <= 0) return true;
    if (box.timerEnd() == 0) box.restartTimer();
    box.rotateIfExpired();
    return box.timerEnd() > box.now();
}

bool isForThisPlayer(const BoxStoreItemVO& box) {
    const auto isRunning = [](const std::string& type) {
        return Singleton::eventManager().getActiveEvent(type) != nullptr;
    };
    if (!box.eventsType.empty() && std::ranges::none_of(box.eventsType, isRunning)) return false;
    if (!CollectionsConfigVO::areUnlocked() &&
        BoxOpening::holdsOnlyComponents(BoxOpening::tableOf(box.currentBoxId())))
        return false;
    return !box.isVip() ||
           !Singleton::subscriptionManager().getSubscriptionData("mystery_box_vip").isNothing();
}

// A player who owns all components gets only a few gems from a box of components, worth less than its price.
bool isWorthItsPrice(const BoxStoreItemVO& box) {
    if (box.isFreeNow() || !BoxOpening::holdsOnlyComponents(BoxOpening::tableOf(box.currentBoxId())))
        return true;
    return std::ranges::any_of(Singleton::collectibleManager().components(), [](const auto& entry) {
        return entry.second.enabled && Singleton::user().getCollectionValue(entry.first) < 0;
    });
}

}  // namespace

std::vector<BoxStoreItemVO> all() {
    const auto loot = LootConfigVO::get();
    std::vector<BoxStoreItemVO> boxes;
    const auto read = [&](const rt::Value& entry) {
        if (entry["box_id"].toBool()) boxes.push_back(rt::readRecord<BoxStoreItemVO>(entry));
    };
    std::ranges::for_each(loot->store.elements(), read);
    for (const auto& [key, entry] : loot->store.members()) read(entry);
    return boxes;
}

std::optional<BoxStoreItemVO> unopenedGift() {
    const std::vector<BoxStoreItemVO> boxes = all();
    const auto box = std::ranges::find(boxes.rbegin(), boxes.rend(), CollectionsConfigVO::get()->tutorialBox,
                                       &BoxStoreItemVO::box_id);
    if (box == boxes.rend() || Singleton::user().getBoxPurchases(box->box_id) > 0) return std::nullopt;
    return *box;
}

bool dataFilter(const BoxStoreItemVO& box) {
    User& user = Singleton::user();
    if (std::size_t(user.getCurrentBoxId(box.store_position)) >= box.box_ids.size())
        user.setCurrentBoxId(box.store_position, 0);
    if (!box.enabled || !isInItsTime(box) || !isForThisPlayer(box)) return false;
    if (box.purchase_limit != 0 && box.boxesLeft() <= 0) {
        Singleton::boxResetManager().addBoxToReset(box.currentBoxId());
        return false;
    }
    if (!box.rarity.empty() && Singleton::collectibleManager().getUnownedComps(box.rarity).empty())
        return false;
    return BoxOpening::holdsAnything(box) && isWorthItsPrice(box);
}

void storeSort(std::vector<BoxStoreItemVO>& boxes) {
    std::ranges::stable_sort(boxes, {}, [](const BoxStoreItemVO& box) {
        return std::tuple(BoxOpening::isCoolingDown(box), box.sort_order, box.store_position);
    });
}

std::vector<BoxStoreItemVO> onOffer() {
    Singleton::boxResetManager().checkTimePassed();
    std::vector<BoxStoreItemVO> boxes = all();
    std::erase_if(boxes, std::not_fn(dataFilter));
    storeSort(boxes);
    return boxes;
}

}  // namespace game::BoxShelves
