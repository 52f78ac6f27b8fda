#include "features/events/Contests.h"

#include "features/events/EventManager.h"

namespace game {

const EventGoalDef* MinimapEventLevelFlowManager::getCurrentGoalDef() const {
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    const double node = event ? event->progress().currentProgress : -1;
    return node >= 0 && node < double(event->getGoals().size()) ? &event->getGoals()[std::size_t(node)]
                                                                : nullptr;
}

}  // namespace game
