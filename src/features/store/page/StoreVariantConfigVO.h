#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// The look of a row in the store. A colour that is missing stays as in the row's layout.
struct StoreRowLook {
    std::string title, label;  // text keys; the badge shows the label unless it shows a countdown
    std::string image;
    std::optional<int> glowBackground, glowBorder, glowForeground;

    static const rt::FieldList& fields();
};

struct StoreVariantRow : StoreRowLook {
    std::string type, name;
    bool enabled = false, includeInPopup = false;
    int minLevel = 0;  // the row is hidden from players below this level

    static const rt::FieldList& fields();
};

// "StoreVariantConfig": the expanded store, from top to bottom.
struct StoreVariantConfigVO {
    static Config<StoreVariantConfigVO> get();

    std::vector<StoreVariantRow> storeVariantMapper;

    static const rt::FieldList& fields();
};

}  // namespace game
