#include "features/events/modules/EventEocDef.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/endless/EocFlowManager.h"
#include "services/Singleton.h"
#include "services/player/RoundRecord.h"

namespace game {
namespace {

const EventKind PARTIES{.type = EventTypes::EVENT_TYPE_EOC, .score = &UserEventProgressVO::collectionScore};

}  // namespace

bool EventEocDef::onLevelFail(const EventDef& event, Progress&, const PlayedLevel&) const {
    Singleton::eventManager().eocEventLevelFlowManager(event).onLevelResult();
    return false;
}

bool EventEocDef::onLevelWin(const EventDef& event, Progress& progress, const PlayedLevel&) const {
    EventManager& events = Singleton::eventManager();
    if (events.getEvent(RoundRecord::current().source)) ++progress.currentProgress;
    events.eocEventLevelFlowManager(event).onLevelResult();
    return true;
}

const rt::FieldList& EventEocDef::fields() {
    static const rt::FieldList list{{"levelBank", &EventEocDef::levelBank}};
    return list;
}

}  // namespace game
