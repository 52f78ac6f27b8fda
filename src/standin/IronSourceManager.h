#pragma once
#include "runtime/core/Object.h"

namespace game {

// Rewarded videos: there are none to show.
class IronSourceManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "IronSourceManager";

    void init() {}

    bool adPlaying = false;
};

}  // namespace game
