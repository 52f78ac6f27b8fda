// Protects the backend from a feature that sends requests in an endless loop. After too many operations in a
// period, all operations are refused for a while. The configuration's "__gs.ddos" is a list of limits: each
// time that operations begin to be refused, the next entry takes effect.
#pragma once
#include "services/gs/core/SystemServices.h"
#include "services/gs/live/Configuration.h"

namespace game::gs {

struct AntiDDoSDynamicFilterConfig {
    static AntiDDoSDynamicFilterConfig validateConfig(const rt::Value&);  // throws an APIError

    std::int64_t maxCountPerPeriod = 0;
    rt::Milliseconds period = 0, penaltyDuration = 0;
};

class AntiDDoSDynamicFilter {
public:
    explicit AntiDDoSDynamicFilter(const rt::Value& configList = {});  // if empty, the default limits apply

    bool shouldFilter(rt::Milliseconds now);
    rt::Milliseconds timeFromStart(rt::Milliseconds now) const { return now - _start; }

private:
    std::vector<AntiDDoSDynamicFilterConfig> _sets{
        {10, 1000, 20'000}, {20, 2000, 40'000}, {30, 3000, 60'000}};
    std::size_t _current = 0;
    std::int64_t _counter = 0;
    rt::Milliseconds _start = -1;
    bool _penalty = false;
};

class AsyncOpAntiDDoS : public rt::Object {
public:
    AsyncOpAntiDDoS(SystemServices& system, Configuration& configuration)
        : _system(system), _configuration(configuration) {}

    bool shouldFilterAsyncOp(const std::string& name);

protected:
    void build() override;

private:
    struct Episode {
        rt::Milliseconds start = 0;
        std::string trigger;
        int refused = 1;
        std::map<std::string, int> tally;
    };

    void buildFilter();
    void endEpisode();

    SystemServices& _system;
    Configuration& _configuration;
    AntiDDoSDynamicFilter _filter;
    std::optional<Episode> _episode;
};

}  // namespace game::gs
