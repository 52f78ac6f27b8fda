#include "features/store/page/StoreVariantDataBuilder.h"

#include "features/pages/bars/TopElementCounters.h"
#include "features/promotions/CRMManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/rows/UraniumOffers.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {

using rt::Value;
using Store = StoreManager;

static constexpr std::string_view SKU_PREFIX = "com.vantor.hollowmere.";

std::vector<StoreEntry> StoreVariantDataBuilder::getStoreItems(StorePlace place) const {
    std::vector<StoreEntry> entries;
    const int level = Singleton::user().unlockedLevelId();
    for (const StoreVariantRow& row : _variant->storeVariantMapper) {
        if (!row.enabled || level < row.minLevel) continue;
        if (place == StorePlace::Popup && !row.includeInPopup) continue;
        if (row.type == Store::HEADER) {
            entries.emplace_back(row);
        } else if (row.type == Store::STICKER_PACK) {
            for (const Value& record : _loot->store.elements())
                if (record["sticker_pack_id"] == row.name) entries.emplace_back(StickerPackEntry{record});
        } else if (row.type == Store::FREE_BOX) {
            if (const LootTable* table = _loot->definitions.find(row.name)) entries.emplace_back(*table);
        } else if (const std::optional<AbstractStoreObject> item = itemOf(row)) {
            entries.emplace_back(*item);
        }
    }
    return entries;
}

std::optional<AbstractStoreObject> StoreVariantDataBuilder::itemOf(const StoreVariantRow& row) {
    const StoreManager& catalogue = Singleton::storeManager();
    if (row.type == Store::CRM) return saleEntry();
    if (row.type == Store::CURRENCY)
        return catalogue.getStoreObjectBySku(std::string(SKU_PREFIX).append(row.name));
    if (row.type == Store::URANIUM_AD) {
        std::optional<AbstractStoreObject> video = UraniumOffers::videoEntry();
        if (video) video->type = Store::URANIUM;
        return video;
    }
    const std::optional<AbstractStoreObject> item = catalogue.getStoreItem(row.type, row.name);
    const bool isSold =
        row.type == Store::URANIUM || (row.type == Store::BUNDLE && item && !isHiddenByFilter(*item)) ||
        (row.type == Store::SUBSCRIPTION && Singleton::subscriptionManager().validForPurchase());
    return isSold ? item : std::nullopt;
}

std::optional<AbstractStoreObject> StoreVariantDataBuilder::saleEntry() {
    std::optional<AbstractStoreObject> item = Singleton::crmManager().timedSale();
    if (!item) return std::nullopt;
    item->endTime = Singleton::crmManager().expireAt();
    item->visible = true;
    item->type = Store::CRM;
    return item;
}

// A rule hides its bundle if the player bought it longer ago than the rule allows.
bool StoreVariantDataBuilder::isHiddenByFilter(const AbstractStoreObject& bundle) {
    const Value filter = BootstrapConfig::getFeaturesConfig()->bundleFilter;
    const Value bought = Singleton::user().getPurchaseData(bundle.sku)["last_purchase_ut"];
    if (!filter["enabled"].toBool() || bought.isNothing()) return false;
    return std::ranges::any_of(filter["bundles"].elements(), [&](const Value& rule) {
        return rule["name"] == bundle.name && rule["history"].toBool() && rule["lastPurchaseLess"].toBool() &&
               bought.toInt64() + rule["lastPurchaseLess"].toInt64() < rt::now();
    });
}

bool TopElementUranium::areGemsOnSale() {
    const auto isForGems = [](const StoreEntry& entry) {
        const auto* item = std::get_if<AbstractStoreObject>(&entry);
        return item && item->type == Store::URANIUM;
    };
    return !StoreScreenController::isExpanded() ||
           std::ranges::any_of(StoreVariantDataBuilder().getStoreItems(StorePlace::Page), isForGems);
}

}  // namespace game
