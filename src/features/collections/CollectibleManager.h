// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// There is nothing to collect.
class CollectibleManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CollectibleManager";
    void init() {}
};

}  // namespace game
