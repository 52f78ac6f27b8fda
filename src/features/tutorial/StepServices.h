#pragma once
#include "runtime/core/Object.h"

namespace game {

// Handles the notifications that steps send to point at something, to give something or to save something.
class StepServices : public rt::Object {
    void build() override;
    void pulse(const rt::Value& names);
};

}  // namespace game
