// STAND-IN
#pragma once

#include "runtime/core/Object.h"

namespace game {

// An event's own map of levels.
class MiniMapDisplayPopup : public rt::Object {
public:
    static inline rt::Weak<MiniMapDisplayPopup> testInstance;  // the one on screen

    virtual bool testOpenLevel() = 0;  // taps the first node that can be played; false if there is none
};

}  // namespace game
