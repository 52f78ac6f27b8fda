#include "features/events/endless/EocFlowManager.h"

#include "features/events/EventDef.h"
#include "features/events/EventManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

using namespace NotificationType;

EocFlowManager::EocFlowManager(const EventDef& event) : _eventId(event.id), _eventType(event.type) {}

void EocFlowManager::build() {
    Object::build();
    on(bus(), MAP_READY, [this] { onMapReady(); });
    on(bus(), EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _eventId) untag();
    });
}

void EocFlowManager::startFlow() {
    if (_heldLevelId == 0 || UserEventProgressVO::of(_eventId).wonLastLevel) {
        _heldLevelId = currentLevelId;
        _heldLevels = levels;
    }
    if (_heldLevelId != 0) UserUtil::standBefore(_heldLevelId);
}

void EocFlowManager::showPlayPopup() {
    FLPopUpManager::clearQueue();
    goToHeldLevel();
    bus().send(REQUEST_START_GAME, {.eventId = _eventId});
}

void EocFlowManager::replayLevel() {
    goToHeldLevel();
    bus().send(REQUEST_START_GAME, {.eventId = _eventId, .replay = true});
}

void EocFlowManager::goToHeldLevel() {
    if (_heldLevels.empty()) return;
    untag();
    UserUtil::standBefore(_heldLevelId);
    LevelDictionary& dictionary = BootstrapConfig::getLevelDictionary();
    dictionary.loadLevelFileToLevelDict(_heldLevels.front());
    if (LevelDef* level = dictionary.find(_heldLevelId)) {
        level->source = _eventId;
        level->sourceType = _eventType;
        _taggedLevelId = _heldLevelId;
    }
}

void EocFlowManager::untag() {
    LevelDef* level = BootstrapConfig::getLevelDictionary().find(std::exchange(_taggedLevelId, 0));
    if (!level || level->source != _eventId) return;
    level->source.clear();
    level->sourceType = {};
}

void EocFlowManager::exitFlow() {
    if (_heldLevels.empty()) return;
    untag();
    UserUtil::standBefore(Singleton::user().unlockedLevelId());
}

void EocFlowManager::backToMap() {
    bus().send(EXIT_GAME);
    bus().send(BACK_TO_MAP);
}

void EocFlowManager::onMapReady() {
    const std::string& mapFlow = Singleton::sessionFlags().minimapCurrentFlow;
    const bool hasOutlastedIt =
        Singleton::user().currentLevelId() == _heldLevelId && !Singleton::eventManager().isActive(_eventId);
    if (((_hasSeenAResult && _taggedLevelId != 0) || hasOutlastedIt) &&
        (mapFlow.empty() || mapFlow == _eventId))
        exitFlow();
}

bool FirstTryWinManager::isOfTheParty(const LevelDef& level) {
    const EventDef* event = Singleton::eventManager().getEvent(level.source);
    return event && event->eoc;
}

}  // namespace game
