// STAND-IN
#pragma once
#include "features/events/EventManager.h"
#include "runtime/display/Container.h"

namespace game {

// The running events, in turn, on a popup. It shows none.
class CiclingEventsElement : public rt::Container {
public:
    CiclingEventsElement(const EventList& events, bool /*hard*/)
        : _active(std::ranges::any_of(
              events, [](const EventDef& event) { return event.getQuestObject().isObject(); })) {}
    bool isActive() const { return _active; }  // an event has a bar to show
    void init() {}

private:
    bool _active;
};

}  // namespace game
