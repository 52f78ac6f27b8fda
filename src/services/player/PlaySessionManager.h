// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// Every session is the first.
class PlaySessionManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PlaySessionManager";
    void init() {}
    int play_days() const { return 1; }
    int play_sessions() const { return 1; }
};

}  // namespace game
