#pragma once
#include "art/Picture.h"
#include "core/Cache.h"

namespace pack {

// The drawing's view box stretched over that many pixels. `origin` is what a mistake is blamed on.
Picture renderSvg(const Cache&, const std::string& svg, int width, int height, const std::string& origin);

}  // namespace pack
