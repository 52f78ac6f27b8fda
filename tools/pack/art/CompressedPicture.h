#pragma once
#include "core/Disk.h"

namespace pack {

// Writes a compressed texture beside a PNG: page.atf for page.png. It takes a byte for each pixel, and loses
// some detail. Throws `rt::LoadError`.
void compressPicture(const fs::path&);

}  // namespace pack
