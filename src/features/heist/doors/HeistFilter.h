#pragma once
#include "features/heist/HeistEvents.h"

namespace game {

// When a reward may lie behind a door: {"life": {"enabled": true, "maxValue": 5}} keeps hearts back from a
// player who has five of them.
struct HeistFilter {
    bool enabled = false;
    std::optional<double> minValue;          // the player has at least this much of the reward
    std::optional<double> maxValue;          // the player has less than this
    std::optional<int> keepPlayingPayed;     // the player paid to play on at least this often
    std::optional<int> keepPlayingNotPayed;  // the player paid to play on fewer times than this

    bool isValid(double currentAmount, int timesPlayedOn) const;
    static const rt::FieldList& fields();
};

// The filters of this run, as configured when it began.
class HeistFilters {
public:
    static HeistFilters getParsedFilters();
    bool applyFilterToRewardData(const HeistPoolEntry&) const;  // false if the reward is filtered out

private:
    rt::OrderedMap<HeistFilter> _filters;  // by reward
    int _timesPlayedOn = 0;
};

}  // namespace game
