// The rules for every level, and the levels that still break them.
//
// content/levels/exceptions.txt lists the faults that are known, one a line. A test fails on any other, and
// on a line whose fault has been mended, so the list only ever gets shorter.
#pragma once
#include "support/levels/LevelShapes.h"
#include "support/levels/LevelTable.h"

#include <set>

namespace test {

struct LevelFault {
    std::string name;  // its line among the exceptions: "41 thin_wall", "153 like 26", "portal"
    std::string text;  // for a person to read
};

using Levels = std::map<int, rt::Value>;
using LevelShapes = std::map<int, LevelShape>;

LevelShapes shapesOf(const Levels&);

// The faults of one level, by its figures and its outline.
std::vector<LevelFault> faultsOf(const rt::Value& level, const LevelFigures&, const LevelShapes& all);

// Kinds that stay away for too long. The text names the levels before and after each gap.
std::vector<LevelFault> forgottenKinds(const Levels&);

std::vector<LevelFault> allFaults(const Levels&, const LevelTable&);

std::set<std::string> knownFaults();
void strikeOut(const std::set<std::string>& mended);

}  // namespace test
