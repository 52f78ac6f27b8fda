#include "features/events/modules/EventEocDef.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/endless/EocFlowManager.h"
#include "services/Singleton.h"
#include "services/player/RoundRecord.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

void showHowFar(const EventDef& event, bool hasRoom) {
    const UserEventProgressVO progress = event.progress();
    if (progress.currentProgress == progress.previousProgress) return;
    Singleton::eventRewardManager().checkForEventRewards(event);
    if (hasRoom)  // otherwise the player can open this popup with its button at home
        NamedPopups::queueOnce(event.kind().home, {.eventId = event.id});
}

const EventKinds::Entry PARTIES{EventTypes::EVENT_TYPE_EOC,
                                {.road = EventKind::BeyondTheMap,
                                 .playButton = "event_eoc_title",
                                 .home = "EocIntroPopup",
                                 .intro = "EocIntroPopup",
                                 .showNews = showHowFar,
                                 .newsShowPrizes = true,
                                 .endsWithAPopup = true,
                                 .isInPregame = false,
                                 .score = &UserEventProgressVO::collectionScore}};

const EventKinds::Entry CUPS{EventTypes::EVENT_TYPE_DIZZY_OFF,
                             {.road = EventKind::BeyondTheMap,
                              .playButton = "event_dizzyoff_title_1",
                              .home = "EOCHudPopup",
                              .showNews = showHowFar,
                              .newsShowPrizes = true,
                              .endsWithAPopup = true,
                              .isInPregame = false,
                              .score = &UserEventProgressVO::collectionScore}};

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
