// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The phone's billing, which nothing asks for anything.
class StoreKitWrapper : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreKitWrapper";
};

}  // namespace game
