#include "features/events/modules/EventCompositeDef.h"

#include "features/events/EventDef.h"

namespace game {
namespace {

using Parts = std::vector<std::shared_ptr<EventDef>>;

Parts partsOf(const EventDef& whole, const EventsById& configured) {
    if (!whole.composite) return {};
    const std::string suffix = whole.id.substr(whole.id.rfind('_') + 1);
    Parts parts;
    for (const std::string& id : whole.composite->eventsIds) {
        const auto part = configured.get(std::string(id).append("_").append(suffix), configured.get(id));
        if (part && std::ranges::count(parts, part) == 0) parts.push_back(part);
    }
    return parts;
}

bool leadsInACircle(const EventDef& event, const EventsById& configured, std::vector<const EventDef*> way) {
    if (std::ranges::count(way, &event) > 0) return true;
    way.push_back(&event);
    return std::ranges::any_of(partsOf(event, configured),
                               [&](const auto& part) { return leadsInACircle(*part, configured, way); });
}

}  // namespace

void EventCompositeDef::searchForEvents(const EventDef& composite, const EventsById& configured) {
    events = leadsInACircle(composite, configured, {}) ? Parts() : partsOf(composite, configured);
    for (const auto& part : events)
        if (part->composite) part->composite->searchForEvents(*part, configured);
}

const EventDef* EventCompositeDef::getEventByType(std::string_view eventType) const {
    const auto found = std::ranges::find(events, eventType, &EventDef::type);
    return found == events.end() ? nullptr : found->get();
}

bool EventCompositeDef::onLevelFail(const EventDef&, Progress&, const PlayedLevel& level) const {
    bool changed = false;
    for (const auto& part : events) changed |= part->onLevelFail(level.id, level.flow);
    return changed;
}

bool EventCompositeDef::onLevelWin(const EventDef&, Progress&, const PlayedLevel& level) const {
    bool changed = false;
    for (const auto& part : events) changed |= part->onLevelWin(level.id, level.flow);
    return changed;
}

bool EventCompositeDef::onWinGrown(const EventDef&, Progress&, const PlayedLevel& level) const {
    bool changed = false;
    for (const auto& part : events) changed |= part->onWinGrown(level.id, level.flow);
    return changed;
}

const rt::FieldList& EventCompositeDef::fields() {
    static const rt::FieldList list{{"eventsIds", &EventCompositeDef::eventsIds}};
    return list;
}

}  // namespace game
