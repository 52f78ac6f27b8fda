#pragma once
#include "services/assets/Pictures.h"

#include <map>

namespace game::gs {

// The decoded files of campaigns, by their addresses. Any number of popups may show one at once.
using FileCache = std::map<std::string, Clip>;

// True if its name says that it is an animated clip.
inline bool isClipFile(std::string_view url) {
    return url.find(".moviq", 1) != url.npos;
}

}  // namespace game::gs
