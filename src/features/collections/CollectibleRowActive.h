// STAND-IN
#pragma once
#include "runtime/display/Container.h"

namespace game {

// A collectible and its components in a row. It shows none.
class CollectibleRowActive : public rt::Container {
public:
    explicit CollectibleRowActive(std::string_view /*collectibleKey*/) { setName("CollectibleRowActive"); }
};

}  // namespace game
