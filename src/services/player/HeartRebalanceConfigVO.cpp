#include "services/player/HeartRebalanceConfigVO.h"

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

}  // namespace game
