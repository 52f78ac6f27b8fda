#include "features/events/EventsConfigVO.h"

#include "data/Errors.h"
#include "data/Log.h"
#include "features/events/EventKind.h"
#include "services/config/ConfigsNames.h"
#include "services/config/FeaturesConfigVO.h"

namespace game {

// ---- the templates ----

Config<EventsDefaultConfigVO> EventsDefaultConfigVO::get() {
    return BootstrapConfig::getConfig<EventsDefaultConfigVO>(ConfigsNames::EVENTS_DEFAULT_CONFIG);
}

const rt::FieldList& EventsDefaultConfigVO::fields() {
    using R = EventsDefaultConfigVO;
    static const rt::FieldList list{{"ab", &R::ab}, {"defaultConfig", &R::defaultConfig}};
    return list;
}

void EventsDefaultConfigVO::afterRead(const rt::Value& document) {
    const rt::Value rebalance = BootstrapConfig::getFeaturesConfig()->eventRebalance;
    for (const auto& [id, written] : document["events"].members()) {
        rt::Value entry = written;
        if (rebalance["enabled"].toBool() && rebalance["minLevels"][id].toBool())
            entry.set("minLevel", rebalance["minLevels"][id]);
        mergeFiles(entry, defaultConfig);
        events.set(id, entry);
    }
}

void EventsDefaultConfigVO::mergeFiles(rt::Value& entry, const rt::Value& completing) {
    for (const auto& [key, value] : completing.members()) {
        if (!entry.has(key)) {
            entry.set(key, value);
        } else if (entry[key].isObject() && std::ranges::count(EventModuleTypes::MODULE_LIST, key) > 0) {
            rt::Value module = entry[key];
            mergeFiles(module, value);
            entry.set(key, module);
        }
    }
}

// ---- the live entries ----

Config<EventsConfigLiveVO> EventsConfigLiveVO::get() {
    return BootstrapConfig::getConfig<EventsConfigLiveVO>(ConfigsNames::EVENTS_CONFIG_LIVE);
}

const rt::FieldList& EventsConfigLiveVO::fields() {
    static const rt::FieldList list{{"ab", &EventsConfigLiveVO::ab}};
    return list;
}

void EventsConfigLiveVO::afterRead(const rt::Value& document) {
    for (const auto& [name, group] : document["events"].members())
        for (const auto& [id, entry] : group.members()) {
            const std::string former = entry["formerId"].toString();
            const bool isUnderWay = !former.empty() && UserEventProgressVO::of(former).newEvent;
            events.set(isUnderWay ? former : id, entry);
        }
}

void EventsConfigLiveVO::mergeFiles(rt::Value& otherEvents) const {
    for (const auto& [id, entry] : events.members()) otherEvents.set(id, entry);
}

// ---- the complete events ----

void EventsConfigVO::fromJSONObject(const rt::Value& document) {
    if (document.isNothing()) return;
    const auto templates = EventsDefaultConfigVO::get();
    rt::Value entries = document["events"];
    EventsConfigLiveVO::get()->mergeFiles(entries);

    for (const auto& [id, written] : entries.members()) {
        rt::Value entry = written;
        EventsDefaultConfigVO::mergeFiles(
            entry, templates->events[written[EventsDefaultConfigVO::defaultConfigId].toString()]);
        if (id.empty() || !EventKinds::find(entry["type"].text())) continue;
        try {
            const std::shared_ptr<EventDef> earlier = events.get(id);
            EventDef event = earlier ? *earlier : EventDef();
            event.fromJSONObject(entry.set("id", id));
            if (earlier)
                earlier->replaceBy(std::move(event));
            else
                events[id] = std::make_shared<EventDef>(std::move(event));
        } catch (const rt::LoadError& error) {
            rt::getLogger("Events").warn("The event %s is left out. %s", id.c_str(), error.what());
        }
    }
    if (document["ab"].toBool()) ab = document["ab"];
}

}  // namespace game
