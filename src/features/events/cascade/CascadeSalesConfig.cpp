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
    const auto source = std::exchange(self._source, config);
    if (source == config) return self._instances;

    // If a run has offers that the store sells only from the next start on, it keeps its earlier ones until
    // then, or does not begin. What is left without them may be gifts alone, which could be taken again and
    // again. The server may send the run before its offers, so all that are unknown by now count as new.
    const StoreManager& store = Singleton::storeManager();
    const auto isUnknown = [&](std::string_view key) { return !store.cascadeSales().has(key); };
    const auto isNew = [&](std::string_view key) {
        return store.isCascadeSaleNew(key) || (source && isUnknown(key));
    };
    const std::vector<CascadeSalesInstanceVO> earlier = std::exchange(self._instances, config->instances);
    for (CascadeSalesInstanceVO& instance : self._instances) {
        if (std::ranges::any_of(instance.sales, isNew)) {
            const auto same = std::ranges::find(earlier, instance.id, &CascadeSalesInstanceVO::id);
            instance.sales = same == earlier.end() ? std::vector<std::string>() : same->sales;
        }
        std::erase_if(instance.sales, isUnknown);
    }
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
