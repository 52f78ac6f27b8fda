#include "features/events/race/ProgressionStrategy.h"

#include "data/Errors.h"
#include "data/MathUtil.h"

namespace game {

using rt::FieldList;

namespace {

void demand(bool kept, const std::string& otherwise) {
    if (!kept) throw rt::LoadError(otherwise);
}

std::string gap(char axis, std::size_t i, double previousMax, double min) {
    const std::string small(1, char(std::tolower(axis)));
    return std::string("Buckets are not continuous in ") + axis +
           ", prev_bucket: " + std::to_string(int(i) - 1) + " - " + small +
           "_max: " + rt::numberToText(previousMax) + ", curr_bucket: " + std::to_string(i) + " - " + small +
           "_min: " + rt::numberToText(min);
}

}  // namespace

void StepInterpolatedStrategy::validate() const {
    const std::vector<RaceEventBucketVO>& buckets = _strategy.buckets;
    demand(!buckets.empty(), "Strategy without buckets.");
    demand(buckets.front().xMin == 0, "x_min can't be different to 0. First Bucket.");
    demand(buckets.front().yMin == 0, "y_min can't be different to 0. First Bucket.");
    demand(buckets.back().xMax == 1, "x_min can't be different to 1. Last Bucket.");
    demand(buckets.back().yMax == 1, "y_min can't be different to 1. Last Bucket.");
    RaceEventBucketVO previous;
    for (std::size_t i = 0; i < buckets.size(); ++i) {
        const RaceEventBucketVO& bucket = buckets[i];
        demand(bucket.xMin < bucket.xMax, "x_min can't be bigger than x_max. Bucket: " + std::to_string(i));
        demand(bucket.yMin <= bucket.yMax, "y_min can't be greater than y_max");
        demand(bucket.xMin == previous.xMax, gap('X', i, previous.xMax, bucket.xMin));
        demand(bucket.yMin == previous.yMax, gap('y', i, previous.yMax, bucket.yMin));
        previous = bucket;
    }
}

double StepInterpolatedStrategy::getProgress(double elapsed) const {
    const std::vector<RaceEventBucketVO>& buckets = _strategy.buckets;
    if (buckets.empty()) return elapsed;
    auto bucket = std::ranges::find_if(
        buckets, [elapsed](const RaceEventBucketVO& b) { return b.xMin < elapsed && elapsed <= b.xMax; });
    if (bucket == buckets.end()) bucket = buckets.begin();
    if (bucket->isFlat()) return bucket->yMax;
    return rt::MathUtil::interpolate(bucket->xMin, bucket->yMin, bucket->xMax, bucket->yMax, elapsed);
}

std::optional<double> StepInterpolatedStrategy::timeOfReaching(double progress) const {
    for (const RaceEventBucketVO& b : _strategy.buckets)
        if (b.yMin < progress && progress <= b.yMax)
            return rt::MathUtil::interpolate(b.yMin, b.xMin, b.yMax, b.xMax, progress);
    return {};
}

RaceEventStrategyVO BotProgressionStrategyFactory::getStrategyConfig(std::string_view name) const {
    const auto& strategies = _config.strategies;
    const auto found = std::ranges::find(strategies, name, &RaceEventStrategyVO::name);
    if (found != strategies.end()) return *found;
    return strategies.empty() ? RaceEventStrategyVO() : strategies.front();
}

std::vector<std::string> BotProgressionStrategyFactory::namesForRandom() const {
    std::vector<std::string> names;
    for (const RaceEventStrategyVO& strategy : _config.strategies)
        if (strategy.useWhenRandom) names.push_back(strategy.name);
    return names;
}

const FieldList& RaceEventBucketVO::fields() {
    using B = RaceEventBucketVO;
    static const FieldList list{
        {"xMin", &B::xMin}, {"yMin", &B::yMin}, {"xMax", &B::xMax}, {"yMax", &B::yMax}};
    return list;
}

const FieldList& RaceEventStrategyVO::fields() {
    using S = RaceEventStrategyVO;
    static const FieldList list{
        {"name", &S::name}, {"useWhenRandom", &S::useWhenRandom}, {"buckets", &S::buckets}};
    return list;
}

const FieldList& RaceEventProgressionStrategyVO::fields() {
    static const FieldList list{{"strategies", &RaceEventProgressionStrategyVO::strategies}};
    return list;
}

}  // namespace game
