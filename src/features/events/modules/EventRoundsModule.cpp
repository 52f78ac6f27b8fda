#include "features/events/modules/EventRoundsModule.h"

#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "services/Singleton.h"

namespace game {

int RoundDisqualifyDef::eliminatedAfter(int eliminatedBefore, int groupSize) const {
    double count = 0;
    if (disqualifyType == "fixed") count = eliminatedBefore + disqualifyAmount;
    if (disqualifyType == "percentage") count = eliminatedBefore + std::floor(groupSize * disqualifyAmount);
    if (disqualifyType == "leaveAlive") count = groupSize - disqualifyAmount;
    return count > 0 ? int(std::min<double>(count, groupSize)) : 0;
}

Rewards RoundDef::getRoundRewards(int rank, Outcome outcome) const {
    Rewards due;
    for (const RewardRow& row : roundRewards)
        if (row.from <= rank && rank < row.to && row.win == (outcome == Outcome::Won))
            std::ranges::copy(parseGSRewards(row.rewards), std::back_inserter(due));
    return due;
}

void EventRoundsModule::belongTo(const EventDef& event) {
    _eventId = event.id;
    _start =
        event.preEvent && !std::isnan(event.preEvent->endTime) ? event.preEvent->endTime : event.startTime;
    _end = event.endTime;
    if (event.levelFiles.empty()) return;
    for (RoundDef& round : rounds) round.levelsFiles = event.levelFiles.front();
}

// After the last round, the next two functions are called every second, so they only save if something has
// changed.
void EventRoundsModule::updateRound(double time) const {
    const int round = getRoundIndex(time);
    if (round != currentRound())
        Progress::edit(_eventId, [round](Progress& progress) { progress.currentRoundIndex = round; });
}

void EventRoundsModule::updatePreviousRound() const {
    if (previousRound() != currentRound())
        Progress::edit(_eventId, [](Progress& made) { made.previousRoundIndex = made.currentRoundIndex; });
}

bool EventRoundsModule::isTimeUp() const {
    return getRoundEndTime(previousRound()) <= EventClock::now();
}

int EventRoundsModule::getRoundIndex(double time) const {
    const int last = int(rounds.size()) - 1;
    if (time < _start) return 0;
    if (time > _end) return last;
    double end = _start;
    for (int round = 0; round <= last; ++round)
        if (time < (end += rounds[std::size_t(round)].duration)) return round;
    return std::max(last, 0);
}

double EventRoundsModule::getRoundEndTime(int round) const {
    if (!hasRound(round) || !hasRound(round + 1)) return _end;
    double end = _start;
    for (int i = 0; i <= round; ++i) end += rounds[std::size_t(i)].duration;
    return std::min(end, _end);
}

double EventRoundsModule::getRoundBufferEndTime(int round) const {
    if (!hasRound(round)) return _start;
    return (round == 0 ? _start : getRoundEndTime(round - 1)) + rounds[std::size_t(round)].buffer;
}

Rewards EventRoundsModule::getRoundRewards(int round, int rank, RoundDef::Outcome outcome) const {
    if (!hasRound(round)) return {};
    return Singleton::rewardGeneralSystem().validateRewardFromRewards(
        rounds[std::size_t(round)].getRoundRewards(rank, outcome));
}

// ---- reading ----

const rt::FieldList& RoundDisqualifyDef::fields() {
    using R = RoundDisqualifyDef;
    static const rt::FieldList list{{"disqualifyType", &R::disqualifyType},
                                    {"disqualifyAmount", &R::disqualifyAmount}};
    return list;
}

const rt::FieldList& RoundDef::RewardRow::fields() {
    using R = RewardRow;
    static const rt::FieldList list{
        {"from", &R::from}, {"to", &R::to}, {"win", &R::win}, {"rewards", &R::rewards}};
    return list;
}

const rt::FieldList& RoundDef::fields() {
    using R = RoundDef;
    static const rt::FieldList list{
        {"duration", &R::duration},          {"buffer", &R::buffer},
        {"roundRewards", &R::roundRewards},  {"levelsFiles", &R::levelsFiles},
        {DISQUALIFY_DEF, &R::disqualifyDef}, {DISQUALIFY_LESS_DEF, &R::disqualifyLessDef}};
    return list;
}

const rt::FieldList& EventRoundsModule::fields() {
    static const rt::FieldList list{{ROUNDS, &EventRoundsModule::rounds}};
    return list;
}

}  // namespace game
