#include "features/events/cascade/CascadeSalesConfig.h"

#include "features/store/StoreManager.h"
#include "runtime/clock/TimeSource.h"

#include <algorithm>

namespace game {

const rt::FieldList& CascadeSalesConfigVO::Layouts::fields() {
    static const rt::FieldList list{{"mainPopup", &Layouts::mainPopup}, {"element", &Layouts::element}};
    return list;
}

Config<CascadeSalesConfigVO> CascadeSalesConfigVO::get() {
    return BootstrapConfig::getConfig<CascadeSalesConfigVO>(ConfigsNames::CASCADE_SALES_CONFIG);
}

const rt::FieldList& CascadeSalesConfigVO::fields() {
    using Config = CascadeSalesConfigVO;
    static const rt::FieldList list{{"enabled", &Config::enabled},
                                    {"assets", &Config::assets},
                                    {"saleElementsInPopup", &Config::saleElementsInPopup},
                                    {"maxElementsInRow", &Config::maxElementsInRow},
                                    {"saleBadge", &Config::saleBadge},
                                    {"layouts", &Config::layouts}};
    return list;
}

const rt::FieldList& CascadeSalesInstanceVO::fields() {
    using Instance = CascadeSalesInstanceVO;
    static const rt::FieldList list{{"id", &Instance::id},           {"startTime", &Instance::startTime},
                                    {"endTime", &Instance::endTime}, {"minLevel", &Instance::minLevel},
                                    {"cycles", &Instance::cycles},   {"sales", &Instance::sales}};
    return list;
}

const rt::FieldList& CascadeSalesLiveConfigVO::fields() {
    static const rt::FieldList list{{"instances", &CascadeSalesLiveConfigVO::instances}};
    return list;
}

std::vector<CascadeSalesInstanceVO>& CascadeSalesInstances::all() {
    auto& self = Singleton::service<CascadeSalesInstances>();
    auto config =
        BootstrapConfig::getConfig<CascadeSalesLiveConfigVO>(ConfigsNames::CASCADE_SALES_LIVE_CONFIG);
    if (std::exchange(self._source, config) == config) return self._instances;

    self._instances = config->instances;
    const rt::Value& offers = Singleton::storeManager().cascadeSales();
    for (CascadeSalesInstanceVO& instance : self._instances)
        std::erase_if(instance.sales, [&](const std::string& key) { return !offers.has(key); });
    return self._instances;
}

const CascadeSalesInstanceVO* CascadeSalesInstances::find(int id) {
    const auto found = std::ranges::find(all(), id, &CascadeSalesInstanceVO::id);
    return found == all().end() ? nullptr : &*found;
}

void CascadeSalesInstances::edit(int id, const std::function<void(CascadeSalesInstanceVO&)>& change) {
    const auto found = std::ranges::find(all(), id, &CascadeSalesInstanceVO::id);
    if (found != all().end()) change(*found);
}

void CascadeSalesInstances::activate() {
    constexpr rt::Milliseconds DAY = 86'400'000;
    const rt::Milliseconds now = rt::now();
    if (all().empty()) return;
    all().front().startTime = now;
    all().front().endTime = now + DAY;
}

void CascadeSalesInstances::deactivate() {
    for (CascadeSalesInstanceVO& instance : all()) instance.endTime = rt::now();
}

}  // namespace game
