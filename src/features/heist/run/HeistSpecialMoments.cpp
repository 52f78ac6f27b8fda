#include "features/heist/run/HeistSpecialMoments.h"

#include "runtime/clock/TimeSource.h"

namespace game {

std::optional<HeistSpecialMoment> HeistSpecialMoments::getActiveSpecialMoment() const {
    const double now = double(rt::now());
    for (const HeistSpecialMoment& moment : HeistConfigVO::get()->specialMoments)
        if (moment.startTime < now && now < moment.endTime) return moment;
    return std::nullopt;
}

int HeistSpecialMoments::getActiveSpecialMomentVossbergPercentage() const {
    const auto moment = getActiveSpecialMoment();
    return moment ? moment->vossbergPercentage.value_or(-1) : -1;
}

int HeistSpecialMoments::getSpecificVossbergPercentage(int index) const {
    const auto config = HeistConfigVO::get();
    const bool exists = index >= 0 && index < int(config->specialMoments.size());
    return exists ? config->specialMoments[index].vossbergPercentage.value_or(-1) : -1;
}

}  // namespace game
