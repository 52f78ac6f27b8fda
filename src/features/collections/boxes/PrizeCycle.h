#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/display/Container.h"

namespace game {

// Shows the possible prizes of a box, three at a time, in the slots "component0" to "component2" of `row`. It
// runs until its last reference is released.
class PrizeCycle : public rt::Object {
public:
    static constexpr int SLOTS = 3;
    static constexpr double PAGE_SECONDS = 3, FADE_SECONDS = 0.3;

    PrizeCycle(rt::Container& row, std::string boxId) : _row(row), _boxId(std::move(boxId)) {}

private:
    void build() override;
    void cyclePrizes();
    void fill(rt::Container& slot, const RewardDef*) const;
    void forEachSlot(const std::function<void(rt::Container&, int index)>&);

    rt::Weak<rt::Container> _row;
    std::string _boxId;
    int _cycleIndex = 0;
};

}  // namespace game
