#pragma once
#include "services/config/ConfigBundle.h"

#include <future>

namespace game {

class AssetManager;

// Decodes the package's documents beside the game, since they take longer than a frame may. What the asset
// manager has loaded is taken from there, the rest from the package.
std::future<ConfigBundle> readBundle(AssetManager&);

}  // namespace game
