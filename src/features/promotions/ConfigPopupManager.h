// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No popup is opened by configuration.
class ConfigPopupManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "ConfigPopupManager";
    void init() {}
};

}  // namespace game
