// How a level's difficulty is adjusted while it is played
//
// A curve defines how far a player should have come after a number of moves. Whenever the board has settled,
// one controller for each key (a colour, a spawner's colour, a piece of a spawn table) compares that with the
// real progress. It makes the key spawn more often for players who are behind, and less often for those who
// are ahead. Only the weights of the current round change, on the board; the level itself stays as designed.
//
// The shipped PIDConfig switches this off. DTSClient's service, which may replace the moves and the tuning
// before the first move, is switched off too.
#pragma once
#include "features/level/tuning/PIDModeModules.h"

namespace game {

struct DTSValuesVO;

class HMPIDController : public rt::Object {
public:
    // The LevelDef must exist as long as this object.
    HMPIDController(const LevelDef&, Board&, const Config<PIDConfigVO>&);

    void calculate();
    void reset() { _module->reset(); }
    const PIDLevelDef& pidLevelDef() const { return _module->pidLevelDef(); }
    void setPidLevelDef(PIDLevelDef tuning) { _module->setPidLevelDef(std::move(tuning)); }
    void applyServerValues(const DTSValuesVO&);  // ignores missing and absurd values
    rt::Value getValues() const;

    bool enabled;
    bool serverCall = false;

private:
    void build() override;

    const std::unique_ptr<PIDAbstractModeModule> _module;
};

}  // namespace game
