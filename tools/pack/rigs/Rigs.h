#pragma once
#include "core/Job.h"

namespace pack {

// The configuration document that tells which sheet each skeleton is drawn from; none if there are no rigs.
std::optional<Source> characterSheetMap(const Job&);

}  // namespace pack
