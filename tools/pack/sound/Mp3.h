#pragma once
#include "sound/Studio.h"

namespace pack {

std::string encodeMp3(const Stereo&);
std::string encodeLoop(const Stereo&);  // without a click where the end meets the start

}  // namespace pack
