#pragma once
#include "features/events/modules/EventModule.h"

#include <memory>

namespace game {

using EventsById = rt::OrderedMap<std::shared_ptr<EventDef>>;

// A group of other events, which only run as its parts. It passes every level on to them.
struct EventCompositeDef : EventModule {
    std::vector<std::string> eventsIds;
    std::vector<std::shared_ptr<EventDef>> events;

    // In the event "fizz_12", the id "first" means the event "first_12", if there is one. An event that
    // contains itself gets no parts.
    void searchForEvents(const EventDef& composite, const EventsById& configured);
    bool allEventsFounded() const { return events.size() == eventsIds.size(); }
    const EventDef* getEventByType(std::string_view eventType) const;

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
};

}  // namespace game
