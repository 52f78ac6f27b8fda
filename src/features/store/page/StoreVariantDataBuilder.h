#pragma once
#include "features/rewards/LootTable.h"
#include "features/store/AbstractStoreObject.h"
#include "features/store/page/StoreVariantConfigVO.h"

#include <variant>

namespace game {

enum class StorePlace { Page, Popup };

struct StickerPackEntry {
    rt::Value record;  // an entry of the list `store` in "LootConfig"
};

// A header, an item, an offer of sticker packs (two offers share a row), or the free box.
using StoreEntry = std::variant<StoreVariantRow, AbstractStoreObject, StickerPackEntry, LootTable>;

// Looks up the items behind the rows of "StoreVariantConfig". Leaves out unknown and unsellable ones.
class StoreVariantDataBuilder {
public:
    std::vector<StoreEntry> getStoreItems(StorePlace) const;

    // The store with two tabs uses these functions as well.
    static std::optional<AbstractStoreObject> saleEntry();  // the running campaign's sale
    static bool isHiddenByFilter(const AbstractStoreObject& bundle);

private:
    static std::optional<AbstractStoreObject> itemOf(const StoreVariantRow&);

    Config<StoreVariantConfigVO> _variant = StoreVariantConfigVO::get();
    Config<LootConfigVO> _loot = LootConfigVO::get();
};

}  // namespace game
