#pragma once
#include "features/heist/HeistConfigVO.h"

namespace game {

// The times in which the heist's odds differ; the first that is on counts.
class HeistSpecialMoments : public rt::Object {
public:
    std::optional<HeistSpecialMoment> getActiveSpecialMoment() const;
    bool isSpecialMoment() const { return getActiveSpecialMoment().has_value(); }
    int getActiveSpecialMomentVossbergPercentage() const;  // -1: the usual chance
    int getSpecificVossbergPercentage(int index) const;

    bool hasShownSpecialMomentPopup = false;  // in this run of the program
};

}  // namespace game
