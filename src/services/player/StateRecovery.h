// Merges two copies of a player
//
// After a reinstall the game starts from nothing, and days may pass before the backend can offer its copy.
// Then there are two copies, and the player must not lose anything from either. It is the same after a return
// from another server, if another device has played on with the copy. For each kind of progress, the better
// value is kept. For goods, the merge starts with the balance that both copies had at first, adds what was
// earned in either, and subtracts what was spent. Each feature declares the rule for every member: see
// SavedMembers.h.
//
// If the members of a record make sense only together, the feature has a function for the record:
//
//     const StateRecovery::Rule HOME{"features.Diorama", [](const auto& copies) { return homeOf(copies); }};
//
// On "stateRecoverCompleted", code must read the merged state again if it keeps a part of it in memory, or
// has a record of its own on the device.
#pragma once
#include "data/Value.h"

namespace game::StateRecovery {

struct Copies {
    rt::Value own;      // this device's
    rt::Value offered;  // the backend's
    rt::Value common;   // the state from which both began
    Copies operator[](std::string_view member) const {
        return {own[member], offered[member], common[member]};
    }
};

enum class Common {
    Beginning,  // this device's copy may have lost its latest changes since, because its disk was full
    LastKnown   // both copies are later, so what only one of them has changed is taken from that one
};

rt::Value merge(const Copies&, Common = Common::Beginning);

// Numbers: the larger. Switches: true if one is. Lists: the elements of both. Texts: the backend's, if any.
rt::Value further(const Copies&);
rt::Value earned(const Copies&);  // numbers: the backend's, plus what was earned or spent here

struct Rule {
    using Merge = rt::Value (*)(const Copies&);
    Rule(std::string_view path, Merge);
};

}  // namespace game::StateRecovery
