// One round of the race: the player against four bots
//
// The player moves forward with each level won on the main map or beyond its end
// (`RaceEventSetup::onLevelWin`). The bots move with the clock, each on its own curve, in steps of whole
// levels. These objects exist only while the race is shown, and are rebuilt from its record each time.
//
// The round is over when the player has finished, or when three bots have finished and fill the podium.
// Without a network, the bots stand still and the round cannot end. `finish` saves the result: a win makes
// the next rivals faster, every second loss in a row makes them slower. Prizes depend on the wins before this
// race, so they are paid first (RaceEventRewardsController).
#pragma once
#include "features/events/activation/Providers.h"
#include "features/events/race/ProgressionStrategy.h"
#include "features/events/race/RaceConfig.h"
#include "features/events/race/RaceEventPersistence.h"

namespace game {

class IRacer {
public:
    virtual ~IRacer() = default;
    virtual int getRacerId() const = 0;  // also its index in the round
    virtual void updateProgress() = 0;
    virtual double getProgressInPercentage() const = 0;  // its share of the track, 0 to 1
    virtual int getLevelProgress() const = 0;
    virtual double getFinishedTimestamp() const = 0;  // ranks racers who have finished
    virtual std::string getAvatar() const = 0;

    bool hasFinished() const { return getProgressInPercentage() >= RaceEventConst::FINISH_PROGRESS; }
};

class PlayerRacer : public IRacer {
public:
    PlayerRacer(const RaceEventPersistence& race, int amountOfLevels);  // starts where it was last shown

    int getRacerId() const override { return RaceEventConst::PLAYER_RACER_ID; }
    void updateProgress() override;
    double getProgressInPercentage() const override { return _progress; }
    int getLevelProgress() const override { return _levelsBeaten; }
    double getFinishedTimestamp() const override { return _race.getUserLastProgressionTimestamp(); }
    std::string getAvatar() const override { return _race.getPlayerAvatar(); }

private:
    double shareOf(int levels) const { return std::min(1.0, double(levels) / _amountOfLevels); }

    const RaceEventPersistence& _race;
    int _amountOfLevels, _levelsBeaten = 0;
    double _progress;
};

class TimeBotRacer : public IRacer {
public:
    struct Surroundings {
        double startTime = 0;
        int amountOfLevels = 1;
        const INetworkProvider& network;
        const ITimeProvider& time;
    };
    TimeBotRacer(int racerId, RaceBotVO bot, StepInterpolatedStrategy strategy, const Surroundings& round)
        : _racerId(racerId), _bot(std::move(bot)), _strategy(std::move(strategy)), _round(round) {}

    int getRacerId() const override { return _racerId; }
    void updateProgress() override;
    double getProgressInPercentage() const override { return _bot.progression; }
    int getLevelProgress() const override;
    double getFinishedTimestamp() const override { return _round.startTime + _bot.duration; }
    std::string getAvatar() const override { return _bot.avatar; }
    const RaceBotVO& data() const { return _bot; }  // for saving

private:
    int _racerId;
    RaceBotVO _bot;
    StepInterpolatedStrategy _strategy;
    Surroundings _round;
};

struct IBotCreator {
    virtual std::vector<RaceBotVO> getBots() const = 0;  // for a new round

protected:
    ~IBotCreator() = default;
};

class RaceRoundWithBots {
public:
    // Continues the round in the record, or begins a new one.
    RaceRoundWithBots(RaceEventPersistence&, const IBotCreator&, const RaceEventProgressionStrategyVO&,
                      RaceEventInstanceVO, const ITimeProvider& = DEVICE_TIME,
                      const INetworkProvider& = NETWORK);

    const std::vector<std::unique_ptr<IRacer>>& racers() const { return _racers; }  // the player first
    void updateProgress();                  // also marks the new positions as seen
    std::vector<int> getPositions() const;  // by racer; 0 leads
    int getPlayerPosition() const { return getPositions()[RaceEventConst::PLAYER_RACER_ID]; }
    bool hasEnded() const;
    bool isLastRound() const;  // true if no other round of the event can follow
    void finish();
    bool isCurrent() const;  // false once the round was finished, even by another object

private:
    void begin();
    void createRacers(const IBotCreator&, const RaceEventProgressionStrategyVO&);
    void saveBots();

    RaceEventPersistence& _race;
    const RaceEventInstanceVO _instance;
    const ITimeProvider& _time;
    const INetworkProvider& _network;
    RaceRoundInfo _info;
    std::vector<std::unique_ptr<IRacer>> _racers;
    std::vector<const TimeBotRacer*> _bots;
};

// When the first bot will reach `progress`, in milliseconds since the round's start. No value if no bot ever
// reaches it.
std::optional<double> getOvertakeTimeInMillisecs(const std::vector<RaceBotVO>& bots,
                                                 const RaceEventProgressionStrategyVO&, double progress);

}  // namespace game
