#pragma once
#include "core/Cache.h"

#include <set>

namespace pack {

struct PackOptions {
    fs::path content = "content";
    fs::path package = "package";
    fs::path cache = Cache::usersFolder();
    std::optional<double> scale;  // if absent, the package keeps its scale
};

struct PackResult {
    int productsMade = 0;
    std::set<std::string> mistakes;
};

PackResult packContent(const PackOptions&);

}  // namespace pack
