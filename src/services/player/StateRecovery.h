// Two copies of a player become one
//
// After a reinstall the game begins anew, and may go on so for days before the backend is there to offer the
// copy that it kept. Then there are two copies, and the player loses nothing of either: progress takes the
// further of the two, part by part, and goods that were earned or spent on both sides are added to and taken
// from what both had in common. Each feature says which, member by member: see SavedMembers.h.
//
// A record whose members only make sense together has a function of its own, beside its feature:
//
//     const StateRecovery::Rule HOME{"features.Diorama", [](const auto& copies) { return homeOf(copies); }};
//
// Code that keeps part of the state in memory, or a record of its own on the device, must read the merged
// state again on "stateRecoverCompleted".
#pragma once
#include "data/Value.h"

namespace game::StateRecovery {

struct Copies {
    rt::Value own;      // this device's
    rt::Value offered;  // the backend's
    rt::Value common;   // from which both began
    Copies operator[](std::string_view member) const {
        return {own[member], offered[member], common[member]};
    }
};

rt::Value merge(const Copies&);

// Of numbers the larger one, of marks and lists all, of texts the backend's.
rt::Value further(const Copies&);
rt::Value earned(const Copies&);  // numbers: the backend's, plus what was earned or spent here

struct Rule {
    using Merge = rt::Value (*)(const Copies&);
    Rule(std::string_view path, Merge);
};

}  // namespace game::StateRecovery
