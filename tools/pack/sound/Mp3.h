#pragma once
#include "sound/Studio.h"

namespace pack {

std::string encodeMp3(const Stereo&);
std::string encodeLoop(const Stereo&);  // its end runs into its start without a tick

}  // namespace pack
