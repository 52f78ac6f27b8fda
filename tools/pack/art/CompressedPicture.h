#pragma once
#include "core/Disk.h"

namespace pack {

// Writes a PNG as a graphics chip reads it, an .atf beside it: a byte for each pixel, and a little less true.
// Throws `rt::LoadError`.
void compressPicture(const fs::path&);

}  // namespace pack
