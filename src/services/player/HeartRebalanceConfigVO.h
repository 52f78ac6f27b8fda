#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct AbstractStoreObject;

// The offers in the popups for more hearts.
struct HeartRebalanceConfigVO {
    bool enabled = false;  // offers bundles of unlimited hearts
    // If `livesRefill` is set, the popup for players without hearts (OutOfLivesPopUp) sells all missing
    // hearts for `livesRefillCost` coins. Otherwise the price is that of "life" in StoreConfig, as in
    // MoreLivesPopup.
    bool livesRefill = false;
    int livesRefillCost = 0;
    bool container2Button = false;
    std::vector<std::string> bundlesNames;  // store items of the type "unlimited_lives", in order
    double maxAmount = 0;                   // ms since 1970: coin purchases give unlimited hearts until then
    double secondMaxAmount = 0;             // unused

    std::vector<AbstractStoreObject> infiniteLivesStoreObjects() const;  // only those that the store has

    static Config<HeartRebalanceConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
