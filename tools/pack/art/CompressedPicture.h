#pragma once
#include "core/Disk.h"

namespace pack {

// Converts a PNG into a compressed texture, an .atf beside it: a byte for each pixel, with some loss. Throws
// `rt::LoadError`.
void compressPicture(const fs::path&);

}  // namespace pack
