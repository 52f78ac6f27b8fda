#pragma once
#include "services/config/ConfigBundle.h"

#include <future>

namespace game {

class AssetManager;

// Decodes the package's documents on another thread, because that takes longer than a frame. Documents that
// the asset manager has already loaded are taken from there.
std::future<ConfigBundle> readBundle(AssetManager&);

}  // namespace game
