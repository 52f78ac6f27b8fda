#pragma once
#include "runtime/display/Container.h"
#include "standin/events/EventManager.h"

namespace game {

// The running events, in turn, on a popup. It shows none.
class CiclingEventsElement : public rt::Container {
public:
    CiclingEventsElement(const std::vector<EventDef>&, bool /*hard*/) {}
    bool isActive() const { return false; }
    void init() {}
};

}  // namespace game
