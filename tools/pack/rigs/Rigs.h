#pragma once
#include "core/Job.h"

namespace pack {

// The configuration document that maps each skeleton to its sheet of pictures; none if there are no rigs.
std::optional<Source> characterSheetMap(const Job&);

}  // namespace pack
