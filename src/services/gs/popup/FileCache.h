#pragma once
#include "services/assets/Pictures.h"

#include <map>

namespace game::gs {

// The decoded files of campaigns, by their addresses. Several popups may show the same file at once.
using FileCache = std::map<std::string, Clip>;

// True if the file is an animated clip, according to its name.
inline bool isClipFile(std::string_view url) {
    return url.find(".moviq", 1) != url.npos;
}

}  // namespace game::gs
