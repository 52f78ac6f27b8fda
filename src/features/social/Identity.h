// STAND-IN
// No account but the one of SocialInterface can be signed in to.
#pragma once
#include "runtime/core/Object.h"

namespace game {

class GoogleServicesManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GoogleServicesManager";
    void init() {}
};

class VantorIdentityManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VantorIdentityManager";
    void startup() {}
};

}  // namespace game
