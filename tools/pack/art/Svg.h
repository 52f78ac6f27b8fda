#pragma once
#include "art/Picture.h"
#include "core/Cache.h"

namespace pack {

// The drawing's view box stretched over that many pixels. An error message names `origin`.
Picture renderSvg(const Cache&, const std::string& svg, int width, int height, const std::string& origin);

}  // namespace pack
