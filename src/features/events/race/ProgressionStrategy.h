// How a bot's progress is spread over its time
//
// A strategy is a curve of straight lines from (0, 0) to (1, 1), without gaps. It gives the bot's share of
// the track (y) for each share of its time (x). On a horizontal line the bot rests. This code does not need
// the game, so the packer uses it to check the shipped curves.
#pragma once
#include "data/Record.h"

namespace game {

struct RaceEventBucketVO {
    double xMin = 0, yMin = 0, xMax = 0, yMax = 0;

    bool isFlat() const { return yMin == yMax; }
    static const rt::FieldList& fields();
};

struct RaceEventStrategyVO {
    std::string name;
    bool useWhenRandom = false;
    std::vector<RaceEventBucketVO> buckets;

    static const rt::FieldList& fields();
};

struct RaceEventProgressionStrategyVO {
    std::vector<RaceEventStrategyVO> strategies;

    static const rt::FieldList& fields();
};

class StepInterpolatedStrategy {
public:
    explicit StepInterpolatedStrategy(RaceEventStrategyVO strategy) : _strategy(std::move(strategy)) {}

    void validate() const;  // throws a LoadError for the first fault in the curve
    const std::string& getName() const { return _strategy.name; }
    double getProgress(double elapsed) const;
    std::optional<double> timeOfReaching(double progress) const;  // share of the time; no value if never

private:
    RaceEventStrategyVO _strategy;
};

// Strategies by name. For an unknown name it returns the first one.
class BotProgressionStrategyFactory {
public:
    explicit BotProgressionStrategyFactory(RaceEventProgressionStrategyVO config)
        : _config(std::move(config)) {}

    StepInterpolatedStrategy createStrategy(std::string_view name) const {
        return StepInterpolatedStrategy(getStrategyConfig(name));
    }
    RaceEventStrategyVO getStrategyConfig(std::string_view name) const;
    std::vector<std::string> namesForRandom() const;

private:
    RaceEventProgressionStrategyVO _config;
};

}  // namespace game
