#pragma once
#include "features/events/modules/EventModule.h"

#include <memory>

namespace game {

using EventsById = rt::OrderedMap<std::shared_ptr<EventDef>>;

// A bundle of other events, which run only as its parts and hear of every level through it.
struct EventCompositeDef : EventModule {
    std::vector<std::string> eventsIds;
    std::vector<std::shared_ptr<EventDef>> events;

    // The part "first" of "fizz_12" is "first_12" if there is one. A bundle that holds itself finds nothing.
    void searchForEvents(const EventDef& composite, const EventsById& configured);
    bool allEventsFounded() const { return events.size() == eventsIds.size(); }
    const EventDef* getEventByType(std::string_view eventType) const;

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
};

}  // namespace game
