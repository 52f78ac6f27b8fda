// STAND-IN
#pragma once
#include "runtime/core/Object.h"

#include <climits>

namespace game {

// The timed scenes are never introduced.
class DioramaManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DioramaManager";
    int getDioramaFTUELevel() const { return INT_MAX; }
};

}  // namespace game
