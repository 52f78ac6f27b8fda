#include "services/player/RoundRecord.h"

#include "board/definitions/LevelDef.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

#include <algorithm>

namespace game {
namespace {

using namespace UserData;

constexpr std::string_view OUTCOMES[] = {"playing", "won", "lost", "left"};

// Hearts are saved on the device. So if the round was played elsewhere or before a reinstall, this device's
// hearts have not paid for it.
rt::Value merge(const StateRecovery::Copies& copies) {
    if (copies.own.isObject() || !copies.offered.isObject()) return copies.own;
    return rt::Value(copies.offered).set("costAHeart", false);
}

const StateRecovery::Rule ROUND{"features.Misc.round", merge};
const SavedMembers MEMBERS{"features.Misc", {{"round", Take::ByRule}}};

}  // namespace

void fromValue(const rt::Value& value, RoundRecord::Outcome& outcome) {
    const auto found = std::ranges::find(OUTCOMES, value.text());
    outcome =
        found == std::end(OUTCOMES) ? RoundRecord::Outcome::Left : RoundRecord::Outcome(found - OUTCOMES);
}

rt::Value toValue(RoundRecord::Outcome outcome) {
    return OUTCOMES[std::size_t(outcome)];
}

const rt::FieldList& RoundRecord::fields() {
    static const rt::FieldList list{
        {"level", &RoundRecord::level},         {"place", &RoundRecord::place},
        {"number", &RoundRecord::number},       {"event", &RoundRecord::event},
        {"source", &RoundRecord::source},       {"sourceType", &RoundRecord::sourceType},
        {"isNewest", &RoundRecord::isNewest},   {"countsForTheRace", &RoundRecord::isMainLevel},
        {"bestScore", &RoundRecord::bestScore}, {"stars", &RoundRecord::stars},
        {"attempts", &RoundRecord::attempts},   {"costAHeart", &RoundRecord::costAHeart},
        {"keys", &RoundRecord::keys},           {"outcome", &RoundRecord::outcome}};
    return list;
}

RoundRecord RoundRecord::current() {
    const rt::Value saved = Singleton::user().getFeatureData(F_MISC, DM_ROUND);
    return saved.isObject() ? rt::readRecord<RoundRecord>(saved) : RoundRecord{};
}

void RoundRecord::edit(const std::function<void(RoundRecord&)>& change) {
    RoundRecord record = current();
    change(record);
    record.save();
}

void RoundRecord::save() const {
    Singleton::user().setFeatureData(F_MISC, DM_ROUND, rt::writeRecord(*this));
}

void RoundRecord::standBeforeItAgain() const {
    Singleton::user().setCurrentLevelId(level);
    Singleton::user().setCurrentMapLevel(mapLevel());
}

RoundRecord RoundRecord::begin(const LevelDef& level, int number) {
    const User& user = Singleton::user();
    const SessionFlagsVO& session = Singleton::sessionFlags();
    RoundRecord record{.level = level.numericId,
                       .number = number,
                       .event = session.minimapCurrentFlow,
                       .source = level.source,
                       .sourceType = level.sourceType,
                       .isMainLevel = session.isNormalLevel || session.isEoCLevel};
    // If the level was not opened from the map, its place on the map is its own number.
    const int place = user.currentLevelId() == record.level ? user.currentMapLevel() : record.level;
    if (record.event.empty() && user.hasLevel(place)) record.place = place;
    record.bestScore = user.getLevelScore(record.mapLevel());
    if (record.flow().empty())  // in an event, the stars start at 0, even if the level was won before
        record.stars = user.getLevelStars(record.level, record.bestScore, &level);
    record.attempts = user.getLevelValue(User::ATTEMPTS, record.mapLevel());
    record.isNewest =
        record.flow().empty() && record.place == user.unlockedLevelId() && record.bestScore == 0;
    record.save();
    return record;
}

int RoundRecord::frontier() const {
    return isNewest ? place : Singleton::user().unlockedLevelId();
}

void RoundRecord::end(Outcome outcome) {
    edit([outcome](RoundRecord& round) { round.outcome = outcome; });
}

bool RoundRecord::isOpen() {
    const RoundRecord round = current();
    return round.level > 0 && round.outcome == Outcome::Playing;
}

bool RoundRecord::isWinOwed() {
    return Singleton::user().getFeatureData(F_MISC, DM_OWED_WIN).isObject();
}

}  // namespace game
