// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// There are no leaderboards to fetch.
class GSLeaderboardsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GSLeaderboardsManager";
    void fetchMultipleTopUsers() {}
};

}  // namespace game
