// How a level is steered while it is played
//
// A curve says how far a player should have come after so many moves. Whenever the board has settled, one
// controller for each key (a colour, a spawner's colour, a piece of a spawn table) compares that with how far
// the player has come, and makes the key spawn more often for one who is behind and less often for one who is
// ahead. Only the round's own weights change, on the board; the level stays as it was designed.
//
// As shipped this is switched off, in PIDConfig. So is the service of DTSClient, which may replace the moves
// and the tuning before the first move.
#pragma once
#include "features/level/tuning/PIDModeModules.h"

namespace game {

struct DTSValuesVO;

class HMPIDController : public rt::Object {
public:
    // The level must outlast it.
    HMPIDController(const LevelDef&, Board&, const Config<PIDConfigVO>&);

    void calculate();
    void reset() { _module->reset(); }
    const PIDLevelDef& pidLevelDef() const { return _module->pidLevelDef(); }
    void setPidLevelDef(PIDLevelDef tuning) { _module->setPidLevelDef(std::move(tuning)); }
    void applyServerValues(const DTSValuesVO&);  // ignores missing and absurd ones
    rt::Value getValues() const;

    bool enabled;
    bool serverCall = false;

private:
    void build() override;

    const std::unique_ptr<PIDAbstractModeModule> _module;
};

}  // namespace game
