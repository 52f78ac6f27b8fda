#pragma once
#include "runtime/core/Object.h"

namespace game {

// Starts a level as soon as somebody asks for it.
class MatchStarter : public rt::Object {
public:
    static constexpr rt::Name NAME = "MatchStarter";

    void init();
};

}  // namespace game
