#pragma once
#include "runtime/core/Object.h"

namespace game {

// Handles the notifications with which tutorial steps point at something, give boosters or save flags.
class StepServices : public rt::Object {
    void build() override;
    void pulse(const rt::Value& names);
};

}  // namespace game
