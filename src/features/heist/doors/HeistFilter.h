#pragma once
#include "features/heist/HeistEvents.h"

namespace game {

// When a reward may lie behind a door: {"life": {"enabled": true, "maxValue": 5}} keeps hearts back from a
// player who has five of them.
struct HeistFilter {
    bool enabled = false;
    std::optional<double> minValue;          // the player has at least this much of it
    std::optional<double> maxValue;          // and less than this
    std::optional<int> keepPlayingPayed;     // this run was played on at least so often
    std::optional<int> keepPlayingNotPayed;  // and less often than this

    bool isValid(double currentAmount, int timesPlayedOn) const;
    static const rt::FieldList& fields();
};

// Those of the run, as the configuration was when it began.
class HeistFilters {
public:
    static HeistFilters getParsedFilters();
    bool applyFilterToRewardData(const HeistPoolEntry&) const;  // false: it is kept back

private:
    rt::OrderedMap<HeistFilter> _filters;  // by reward
    int _timesPlayedOn = 0;
};

}  // namespace game
