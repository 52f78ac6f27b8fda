#include "services/gs/net/AsyncOpAntiDDoS.h"

#include "services/gs/core/Logger.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.async.AsyncOpAntiDDoS");

AntiDDoSDynamicFilterConfig AntiDDoSDynamicFilterConfig::validateConfig(const Value& config) {
    const auto positive = [&](std::string_view key) {
        if (config[key].toInt64() <= 0)
            throw APIError("Wrong or missing config for %s in AsyncOpDynamicFilter", key);
        return config[key].toInt64();
    };
    return {positive("maxCount"), positive("period"), positive("penalty")};
}

AntiDDoSDynamicFilter::AntiDDoSDynamicFilter(const Value& configList) {
    if (!configList.elements().empty()) _sets.clear();
    for (const Value& config : configList.elements())
        _sets.push_back(AntiDDoSDynamicFilterConfig::validateConfig(config));
}

bool AntiDDoSDynamicFilter::shouldFilter(rt::Milliseconds now) {
    const AntiDDoSDynamicFilterConfig& limits = _sets[_current];
    if (_counter == 0 || timeFromStart(now) > (_penalty ? limits.penaltyDuration : limits.period)) {
        _penalty = false;
        _start = now;
        _counter = 1;
    } else if (!_penalty && ++_counter > limits.maxCountPerPeriod) {
        _current = std::min(_current + 1, _sets.size() - 1);
        _penalty = true;
        _start = now;
    }
    return _penalty;
}

void AsyncOpAntiDDoS::build() {
    buildFilter();
    on(_configuration, rt::CHANGE, [this] { buildFilter(); });
}

void AsyncOpAntiDDoS::buildFilter() {
    endEpisode();
    try {
        _filter = AntiDDoSDynamicFilter(_configuration.data()["__gs"]["ddos"]);
    } catch (const APIError& error) {
        LOG.error("%s", error.what());
        _filter = AntiDDoSDynamicFilter();
    }
}

// Uses a clock that cannot be set back.
bool AsyncOpAntiDDoS::shouldFilterAsyncOp(const std::string& name) {
    const rt::Milliseconds now = _system.runtimeInMilliseconds();
    if (!_filter.shouldFilter(now)) {
        endEpisode();
        return false;
    }
    if (_episode) {
        ++_episode->refused;
        ++_episode->tally[name];
    } else {
        _episode = {now, name};
    }
    return true;
}

void AsyncOpAntiDDoS::endEpisode() {
    const std::optional<Episode> episode = std::exchange(_episode, std::nullopt);
    if (!episode) return;
    std::string detail = "Trigger: " + episode->trigger + ".";
    for (const auto& [name, times] : episode->tally) detail += sprintf("\nName: %s. Times: %s.", name, times);
    const rt::Milliseconds now = _system.runtimeInMilliseconds();
    LOG.error("AsyncOp filter restored. %d AsyncOps filtered over a period of %d milliseconds. Delta: %d. "
              "Detail: %s",
              episode->refused, now - episode->start, _filter.timeFromStart(now), detail);
}

}  // namespace game::gs
