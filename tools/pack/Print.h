#pragma once
#include "core/Disk.h"

namespace pack {

// Any file of the package as text. Throws `rt::LoadError` when it is damaged.
std::string packedFileAsText(const fs::path&);

}  // namespace pack
