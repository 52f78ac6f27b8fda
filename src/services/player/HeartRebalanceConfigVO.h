#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct AbstractStoreObject;

// What the popups for more hearts offer.
struct HeartRebalanceConfigVO {
    bool enabled = false;  // bundles of unlimited hearts
    bool livesRefill = false;
    int livesRefillCost = 0;  // coins, with no hearts left; else it is the price of "life" in StoreConfig
    bool container2Button = false;
    std::vector<std::string> bundlesNames;  // store items of the type "unlimited_lives", as they are shown
    double maxAmount = 0;                   // when the window that comes with coins ends: ms since 1970
    double secondMaxAmount = 0;

    std::vector<AbstractStoreObject> infiniteLivesStoreObjects() const;  // only those that the store has

    static Config<HeartRebalanceConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
