#pragma once
#include "runtime/core/Object.h"

namespace game {

// Answers the notifications that steps send to point at something, to give something or to note something.
class StepServices : public rt::Object {
    void build() override;
    void pulse(const rt::Value& names);
};

}  // namespace game
