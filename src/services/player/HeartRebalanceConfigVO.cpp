#include "services/player/HeartRebalanceConfigVO.h"

#include "features/store/StoreManager.h"
#include "services/Singleton.h"

namespace game {

Config<HeartRebalanceConfigVO> HeartRebalanceConfigVO::get() {
    return BootstrapConfig::getConfig<HeartRebalanceConfigVO>(ConfigsNames::HEART_REBALANCE_CONFIG);
}

const rt::FieldList& HeartRebalanceConfigVO::fields() {
    static const rt::FieldList list{{"enabled", &HeartRebalanceConfigVO::enabled},
                                    {"livesRefill", &HeartRebalanceConfigVO::livesRefill},
                                    {"livesRefillCost", &HeartRebalanceConfigVO::livesRefillCost},
                                    {"container2Button", &HeartRebalanceConfigVO::container2Button},
                                    {"bundlesNames", &HeartRebalanceConfigVO::bundlesNames},
                                    {"maxAmount", &HeartRebalanceConfigVO::maxAmount},
                                    {"secondMaxAmount", &HeartRebalanceConfigVO::secondMaxAmount}};
    return list;
}

void HeartRebalanceConfigVO::afterRead(const rt::Value&) {
    for (const std::string& name : bundlesNames) {
        const rt::Value item = Singleton::storeManager().getStoreItem("unlimited_lives", name);
        if (item.isObject()) infiniteLivesStoreObjects.push_back(item);
    }
}

}  // namespace game
