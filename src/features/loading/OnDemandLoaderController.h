// STAND-IN
// No scene is fetched on demand.
#pragma once
#include "runtime/core/Object.h"

namespace game {

class OnDemandLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "OnDemandLoaderController";
};

}  // namespace game
