#pragma once
#include "core/Disk.h"

namespace pack {

// The documents in a packed file as text, or the size of a picture, sound or font. Throws `rt::LoadError`.
std::string packedFileAsText(const fs::path&);

}  // namespace pack
