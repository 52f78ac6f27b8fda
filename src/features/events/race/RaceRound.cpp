#include "features/events/race/RaceRound.h"

#include "features/events/race/RaceEventTracking.h"

#include <numeric>

namespace game {

using namespace RaceEventConst;

// ---- the racers ----

PlayerRacer::PlayerRacer(const RaceEventPersistence& race, int amountOfLevels)
    : _race(race), _amountOfLevels(std::max(1, amountOfLevels)),
      _progress(shareOf(race.getUserLevelsBeatenSeen())) {}

void PlayerRacer::updateProgress() {
    _levelsBeaten = _race.getUserLevelsBeaten();
    _progress = shareOf(_levelsBeaten);
}

// Adds a small epsilon, so that rounding down keeps a whole number of levels.
void TimeBotRacer::updateProgress() {
    if (!_round.network.isNetworkAvailable()) return;
    const double elapsed =
        std::clamp((double(_round.time.getTime()) - _round.startTime) / std::max(1, _bot.duration), 0.0, 1.0);
    const double levels = std::floor(_round.amountOfLevels * _strategy.getProgress(elapsed) + 1e-9);
    _bot.progression = levels / _round.amountOfLevels;
}

int TimeBotRacer::getLevelProgress() const {
    return int(std::lround(_bot.progression * _round.amountOfLevels));
}

// ---- the round ----

RaceRoundWithBots::RaceRoundWithBots(RaceEventPersistence& race, const IBotCreator& creator,
                                     const RaceEventProgressionStrategyVO& strategies,
                                     RaceEventInstanceVO instance, const ITimeProvider& time,
                                     const INetworkProvider& network)
    : _race(race), _instance(std::move(instance)), _time(time), _network(network),
      _info(race.getRaceRoundInfo()) {
    const bool isNew = !_info.active;
    if (isNew) begin();
    createRacers(creator, strategies);
    if (!isNew) return;
    _race.setPositions(getPositions());
    RaceEventTracking(_instance).trackRaceStart();
}

void RaceRoundWithBots::begin() {
    _info = {true, double(_time.getTime())};
    _race.setRaceRoundInfo(_info, _race.getRoundNumber() + 1);
}

void RaceRoundWithBots::createRacers(const IBotCreator& creator,
                                     const RaceEventProgressionStrategyVO& strategies) {
    if (_race.getBots().empty()) _race.saveBots(creator.getBots());
    _racers.push_back(std::make_unique<PlayerRacer>(_race, _instance.amountOfLevels));
    const BotProgressionStrategyFactory factory(strategies);
    const TimeBotRacer::Surroundings round{_info.startTime, std::max(1, _instance.amountOfLevels), _network,
                                           _time};
    for (const RaceBotVO& bot : _race.getBots()) {
        auto racer = std::make_unique<TimeBotRacer>(int(_racers.size()), bot,
                                                    factory.createStrategy(bot.strategy), round);
        _bots.push_back(racer.get());
        _racers.push_back(std::move(racer));
    }
}

void RaceRoundWithBots::updateProgress() {
    for (const auto& racer : _racers) racer->updateProgress();
    _race.setUserLevelsBeatenSeen(_racers[PLAYER_RACER_ID]->getLevelProgress());
    saveBots();
    _race.setPositions(getPositions());
}

void RaceRoundWithBots::saveBots() {
    std::vector<RaceBotVO> bots;
    for (const TimeBotRacer* bot : _bots) bots.push_back(bot->data());
    _race.saveBots(bots);
}

std::vector<int> RaceRoundWithBots::getPositions() const {
    const auto isAhead = [this](int one, int other) {
        const IRacer &a = *_racers[one], &b = *_racers[other];
        if (a.getProgressInPercentage() != b.getProgressInPercentage())
            return a.getProgressInPercentage() > b.getProgressInPercentage();
        if (a.hasFinished() && a.getFinishedTimestamp() != b.getFinishedTimestamp())
            return a.getFinishedTimestamp() < b.getFinishedTimestamp();
        return one < other;
    };
    std::vector<int> ranking(_racers.size());
    std::iota(ranking.begin(), ranking.end(), 0);
    std::ranges::sort(ranking, isAhead);
    std::vector<int> positions(ranking.size());
    for (int place = 0; const int racer : ranking) positions[racer] = place++;
    return positions;
}

bool RaceRoundWithBots::hasEnded() const {
    if (!_network.isNetworkAvailable()) return false;
    return _racers[PLAYER_RACER_ID]->hasFinished() || std::ranges::count_if(_racers, [](const auto& racer) {
                                                          return racer->hasFinished();
                                                      }) >= PODIUM_SIZE;
}

bool RaceRoundWithBots::isLastRound() const {
    return _instance.endTime <= double(_time.getTime());
}

bool RaceRoundWithBots::isCurrent() const {
    const RaceRoundInfo now = _race.getRaceRoundInfo();
    return now.active && now.startTime == _info.startTime;
}

void RaceRoundWithBots::finish() {
    RaceEventTracking(_instance).trackRaceEnd();
    const int place = getPlayerPosition();
    const int tier = _race.getUserDifficultyModifier();
    if (place == FIRST_PLACE) {
        _race.setUserWinStreak(_race.getUserWinStreak() + 1);
        _race.setUserDifficultyModifier(tier + 1);
        _race.setLostOnce(false);
    } else {
        _race.setUserWinStreak(0);
        if (_race.getLostOnce()) _race.setUserDifficultyModifier(tier - 1);
        _race.setLostOnce(!_race.getLostOnce());
    }
    _race.setLastRacePosition(place);
    _race.clearRaceRoundInfo();
    if (isLastRound()) _race.clearRaceEvent();
}

std::optional<double> getOvertakeTimeInMillisecs(const std::vector<RaceBotVO>& bots,
                                                 const RaceEventProgressionStrategyVO& strategies,
                                                 double progress) {
    const BotProgressionStrategyFactory factory(strategies);
    std::optional<double> first;
    for (const RaceBotVO& bot : bots)
        if (const auto time = factory.createStrategy(bot.strategy).timeOfReaching(progress))
            first = std::min(first.value_or(INFINITY), *time * bot.duration);
    return first;
}

}  // namespace game
