#pragma once
#include "core/Source.h"

namespace pack {

// The popups of campaigns, {"name": popup}. An asset that names one of the document's "styles" takes over its
// members, and an address without a host is a file below content/server/files.
std::string popupsWrittenOut(const Source&);

}  // namespace pack
