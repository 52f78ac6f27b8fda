// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The help desk has no pages.
class Helpshift : public rt::Object {
public:
    static constexpr rt::Name NAME = "Helpshift";
    void initSDK() {}
};

}  // namespace game
