// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// The phone's billing, which nothing asks for anything.
class StoreKitWrapper : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreKitWrapper";

    rt::Value products() const { return catalogue; }  // by id; absent until the store has named them

    rt::Value catalogue;  // for a test
};

}  // namespace game
