#include "features/collections/boxes/BoxOpening.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/rewards/Rewards.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/gs/GS.h"
#include "services/player/UnlimitedBoosterConfigVO.h"
#include "services/player/User.h"

namespace game::BoxOpening {
namespace {

using namespace Rewarder;

User& user() {
    return Singleton::user();
}

RewardGeneralSystem& rewards() {
    return Singleton::rewardGeneralSystem();
}

LootTable whatCanBeWon(const std::string& boxId) {
    LootTable table = tableOf(boxId).whatCanBeWon();
    const rt::Value won = user().getUniqueBoxRewards(boxId);
    table.removeRows([&](const RewardDef& row) {
        if (row.unique && std::ranges::count(won.elements(), rt::Value(row.id))) return true;
        return row.type == REWARD_AVATAR && rewards().validateRewardFromRewardDef(row)->type != REWARD_AVATAR;
    });
    return table;
}

void grantInto(Rewards& prizes, const Rewards& drawn, Text source, SafeMode mode = SafeMode::Off) {
    for (RewardDef& granted : rewards().claimRewards(drawn, source, Tracking::On, mode))
        if (!granted.empty()) prizes.push_back(std::move(granted));
}

void countPurchase(const std::string& boxId) {
    user().setBoxPurchases(boxId, user().getBoxPurchases(boxId) + 1);
    Singleton::collectibleManager().duplicateMeter = user().collectionDuplicateMeter();
}

void reportComponent(const RewardDef& granted, int boxPrice) {
    if (boxPrice <= 0 || !Singleton::collectibleManager().knowsComponent(granted.name)) return;
    const int share = std::max(1, CollectionsConfigVO::get()->components_to_award);
    Singleton::trackingManager().onStoreBuy(
        rt::Value::object({{"amount", 1},
                           {"price_per_unit", double(boxPrice) / share},
                           {"currency_type", "uranium"},
                           {"isPaid", true},
                           {"name", granted.duplicate ? "duplicate_component" : granted.name},
                           {"sku", granted.duplicate ? "duplicateBox" : "basicBox"}}));
}

std::vector<std::string> nextMissingComponents(int count) {
    const auto config = CollectionsConfigVO::get();
    Components missing;
    for (const auto& [id, component] : Singleton::collectibleManager().components())
        if (component.enabled && user().getCollectionValue(id) < 0 &&
            !std::ranges::count(config->non_random_collectibles, component.collectible_id))
            missing.push_back(component);
    std::ranges::stable_sort(missing, {}, &ComponentDef::collectible_id);
    std::vector<std::string> ids;
    for (const ComponentDef& component : missing)
        if (std::ssize(ids) < count) ids.push_back(component.component_id);
    return ids;
}

// The prizes that a developer has chosen for the next box, if any.
std::optional<Rewards> riggedContents(int count) {
    SessionFlagsVO& flags = Singleton::sessionFlags();
    std::vector<std::string> ids = std::exchange(flags.specificComponentsInBox, {});
    if (ids.empty() && !flags.orderedComponentsInBox) return std::nullopt;
    if (ids.empty()) ids = nextMissingComponents(count);
    Rewards contents;
    for (const std::string& id : ids) contents.push_back({std::string(REWARD_COMPONENT), id, id, 1});
    return contents;
}

bool isInStock(const BoxStoreItemVO& box) {
    return holdsAnything(box) && !isCoolingDown(box) && (box.purchase_limit == 0 || box.boxesLeft() > 0);
}

Rewards openPaidBox(const BoxStoreItemVO& box) {
    box.restartTimer();
    return calculateRegularRewards(box);
}

}  // namespace

LootTable tableOf(std::string_view boxId) {
    LootTable table = LootConfigVO::get()->definitions.get(boxId);
    if (!UnlimitedBoosterConfigVO::levelGatePassed())
        table.removeRows([](const RewardDef& row) { return row.type == REWARD_UNLIMITED_BOOSTER; });
    return table;
}

bool holdsOnlyComponents(const LootTable& table) {
    return std::ranges::all_of(table.loot, [](const auto& row) {
        return std::ranges::count(REWARD_COMPONENT_LIST, row.second.type) > 0;
    });
}

bool holdsAnything(const BoxStoreItemVO& box) {
    return box.quantity_rolled > 0 && !whatCanBeWon(box.currentBoxId()).keys.empty();
}

bool isCoolingDown(const BoxStoreItemVO& box) {
    return box.price == 0 && box.awaitsFreeBox();
}

bool canAfford(const BoxStoreItemVO& box) {
    return !isCoolingDown(box) && !box.currency_type.empty() &&
           user().getCurrencyBalance(box.currency_type) >= box.price;
}

AbstractStoreObject storeObjectOf(const BoxStoreItemVO& box) {
    return {.type = std::string(StoreManager::EVENT_MYSTERY_BOX),
            .name = box.currentBoxId(),
            .price_per_unit = double(box.price),
            .currency_type = box.currency_type,
            .amount = 1};
}

std::optional<Rewards> open(const BoxStoreItemVO& box, Offer offer) {
    if (!isInStock(box) || (offer == Offer::Gift && !box.isFreeNow())) return std::nullopt;
    Singleton::gs().saveSoon();
    if (box.isFreeNow()) {
        box.takeFreeBox();
        return calculateRegularRewards(box);
    }
    if (!canAfford(box) || !storeObjectOf(box).buy()) return std::nullopt;
    return openPaidBox(box);
}

Rewards openInTheTutorial(const BoxStoreItemVO& box) {
    Singleton::gs().saveSoon();
    if (box.isFreeNow()) box.takeFreeBox();
    return calculateTutorialRewards(box);
}

void buy(const BoxStoreItemVO& box, std::function<void(const Rewards&)> opened, Offer offer) {
    const bool isFree = box.isFreeNow();
    if (!isInStock(box) || (offer == Offer::Gift && !isFree)) return;
    AbstractStoreObject item = storeObjectOf(box);
    if (isFree) {
        item.amount = 0;
        item.currency_type = StoreManager::COINS;
    }
    Singleton::purchaseFlowManager().buy(item, [box, isFree, opened = std::move(opened)](bool bought) {
        if (!bought) return;
        if (isFree) box.takeFreeBox();
        opened(openPaidBox(box));
    });
}

Rewards calculateRegularRewards(const BoxStoreItemVO& box) {
    const std::string boxId = box.currentBoxId();
    countPurchase(boxId);
    Rewards prizes;
    if (const auto rigged = riggedContents(box.quantity_rolled)) {
        grantInto(prizes, *rigged, SRC_MYSTERYBOX, SafeMode::On);
        return prizes;
    }
    for (int draw = 0; draw < box.quantity_rolled; ++draw) {
        const Rewards rolled = whatCanBeWon(boxId).rollForPrize();
        if (rolled.empty()) break;
        const auto drawn = rewards().validateRewardFromRewardDef(rolled.front(), SRC_MYSTERYBOX);
        if (!drawn) break;
        if (drawn->unique) user().addUniqueBoxRewards(boxId, drawn->id);
        const std::size_t before = prizes.size();
        grantInto(prizes, {*drawn}, SRC_MYSTERYBOX);
        if (prizes.size() > before) reportComponent(prizes.back(), box.price);
    }
    return prizes;
}

Rewards calculateTutorialRewards(const BoxStoreItemVO& box) {
    const std::string boxId = box.currentBoxId();
    countPurchase(boxId);
    const LootTable table = LootConfigVO::get()->definitions.get(boxId);
    Rewards prizes;
    for (int draw = 0; draw < box.quantity_rolled; ++draw)
        grantInto(prizes, table.rollForPrize(), SRC_MYSTERYBOX, SafeMode::On);
    return prizes;
}

Rewards openDuplicateBox() {
    CollectibleManager& collections = Singleton::collectibleManager();
    const int full = collections.tuning().DUPLICATE_METER_MAX;
    const LootTable table = LootConfigVO::get()->definitions.get(DUPLICATE_BOX);
    if (user().collectionDuplicateMeter() < full || table.keys.empty()) return {};
    Singleton::gs().saveSoon();
    user().setCollectionDuplicateMeter(user().collectionDuplicateMeter() - full);
    collections.duplicateMeter = user().collectionDuplicateMeter();
    Rewards prizes;
    grantInto(prizes, table.rollForPrize(), SRC_DUPLICATE_BOX);
    return prizes;
}

}  // namespace game::BoxOpening
