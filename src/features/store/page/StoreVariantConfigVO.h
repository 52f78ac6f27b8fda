#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// How a row for real money looks. A colour that is left out stays as its layout has it.
struct StoreRowLook {
    std::string title, label;  // text keys; the label is on its badge while no time runs
    std::string image;
    std::optional<int> glowBackground, glowBorder, glowForeground;

    static const rt::FieldList& fields();
};

struct StoreVariantRow : StoreRowLook {
    std::string type, name;
    bool enabled = false, includeInPopup = false;
    int minLevel = 0;  // the player's level from which the row shows

    static const rt::FieldList& fields();
};

// "StoreVariantConfig": the expanded store, from top to bottom.
struct StoreVariantConfigVO {
    static Config<StoreVariantConfigVO> get();

    std::vector<StoreVariantRow> storeVariantMapper;

    static const rt::FieldList& fields();
};

}  // namespace game
