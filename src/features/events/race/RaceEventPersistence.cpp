#include "features/events/race/RaceEventPersistence.h"

#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateMapper.h"
#include "services/player/StateRecovery.h"

#include <tuple>

namespace game {

using rt::FieldList;

namespace {

constexpr std::string_view COPY = "features.Race";

auto placeOf(const rt::Value& race) {
    return std::tuple(race["event"]["active"].toBool(), race["event"]["eventId"].toInt(),
                      race["event"]["roundNumber"].toInt(), race["round"]["amountOfLevelsBeaten"].toInt());
}

rt::Value merge(const StateRecovery::Copies& copies) {
    rt::Value merged = placeOf(copies.own) > placeOf(copies.offered) ? copies.own : copies.offered;
    return merged.set("tutorialSeen", StateRecovery::further(copies["tutorialSeen"]));
}

const StateRecovery::Rule RACE{COPY, merge};
const SavedMembers MEMBERS{COPY,
                           {{"*", Take::ByRule},
                            {"round.startTime", Take::ByRule, When::Done},
                            {"round.lastProgressionTimestamp", Take::ByRule, When::Done}}};
const DeviceMoments HERE{"com.fernlight.match.features.events.raceEvent.persistence.RaceEventPersistence",
                         {{"round.startTime", When::Done}, {"round.lastProgressionTimestamp", When::Done}}};

}  // namespace

RaceEventPersistence& RaceEventPersistence::getInstance() {
    return Singleton::service<RaceEventPersistence>();
}

void RaceEventPersistence::build() {
    Object::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
    takeFromPlayer();
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { takeFromPlayer(); });
}

void RaceEventPersistence::takeFromPlayer() {
    const rt::Value copy = StateMapper().get(COPY);
    if (copy.isObject()) _record = rt::readRecord<RaceRecordVO>(copy);
}

void RaceEventPersistence::save() {
    _handle.persist();
    StateMapper().set(COPY, rt::writeRecord(_record));
}

void RaceEventPersistence::recover(std::string_view, int, const rt::Value& blob) {
    _record = rt::readRecord<RaceRecordVO>(blob);
}

void RaceEventPersistence::setRaceEventId(int eventId) {
    _record.event.eventId = eventId;
    store(_record.event.active, true);
}

void RaceEventPersistence::clearRaceEvent() {
    _record.event = {};
    clearRaceRoundInfo();
}

RaceRoundInfo RaceEventPersistence::getRaceRoundInfo() const {
    return isRoundActive() ? RaceRoundInfo{true, _record.round.startTime} : RaceRoundInfo{};
}

void RaceEventPersistence::setRaceRoundInfo(const RaceRoundInfo& info, int roundNumber) {
    if (!info.active) return clearRaceRoundInfo();
    _record.event.roundNumber = roundNumber;
    _record.round.startTime = info.startTime;
    store(_record.round.active, true);
}

void RaceEventPersistence::clearRaceRoundInfo() {
    _record.round = {};
    save();
}

// EventClock gives the time of the win, even if the win is only counted after a restart.
void RaceEventPersistence::setUserLevelsBeaten(int levels) {
    _record.round.lastProgressionTimestamp = EventClock::now();
    store(_record.round.amountOfLevelsBeaten, levels);
}

int RaceEventPersistence::playerPosition() const {
    const std::vector<int>& positions = getPositions();
    return positions.empty() ? RaceEventConst::FIRST_PLACE : positions[RaceEventConst::PLAYER_RACER_ID];
}

const FieldList& RaceBotVO::fields() {
    static const FieldList list{{"progression", &RaceBotVO::progression},
                                {"duration", &RaceBotVO::duration},
                                {"avatar", &RaceBotVO::avatar},
                                {"strategy", &RaceBotVO::strategy}};
    return list;
}

const FieldList& RaceRecordVO::Event::fields() {
    static const FieldList list{{"active", &Event::active},
                                {"eventId", &Event::eventId},
                                {"userWinStreak", &Event::userWinStreak},
                                {"difficultyModifier", &Event::difficultyModifier},
                                {"roundNumber", &Event::roundNumber},
                                {"playerAvatar", &Event::playerAvatar},
                                {"introSeen", &Event::introSeen},
                                {"lostOnce", &Event::lostOnce},
                                {"lastRacePosition", &Event::lastRacePosition}};
    return list;
}

const FieldList& RaceRecordVO::Round::fields() {
    static const FieldList list{{"active", &Round::active},
                                {"startTime", &Round::startTime},
                                {"amountOfLevelsBeaten", &Round::amountOfLevelsBeaten},
                                {"lastProgressionTimestamp", &Round::lastProgressionTimestamp},
                                {"won", &Round::won},
                                {"lastLevelsBeatenSeen", &Round::lastLevelsBeatenSeen},
                                {"bots", &Round::bots},
                                {"positions", &Round::positions}};
    return list;
}

const FieldList& RaceRecordVO::fields() {
    static const FieldList list{{"event", &RaceRecordVO::event},
                                {"round", &RaceRecordVO::round},
                                {"tutorialSeen", &RaceRecordVO::tutorialSeen}};
    return list;
}

}  // namespace game
