#pragma once
#include "data/Record.h"
#include "runtime/clock/TimeSource.h"

#include <map>

namespace game {

// The part of a player's profile that other players' games read.
struct SocialDataVO {
    rt::Milliseconds subscriptionEndTime = 0;
    int selectedAvatar = 0;                                 // index in the configured list
    std::map<std::string, rt::Milliseconds> boostEndTimes;  // by the event's id

    static const rt::FieldList& fields();
    bool operator==(const SocialDataVO&) const = default;
};

}  // namespace game
