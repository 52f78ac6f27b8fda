// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// There are no help pages to close.
class HowToPlay : public rt::Object {
public:
    static constexpr rt::Name NAME = "HowToPlay";
    void closeAll() {}
};

}  // namespace game
