#pragma once
#include "features/heist/HeistConfigVO.h"

namespace game {

// The periods in which the heist has other odds. If several overlap, the first one in the list is used.
class HeistSpecialMoments : public rt::Object {
public:
    std::optional<HeistSpecialMoment> getActiveSpecialMoment() const;
    bool isSpecialMoment() const { return getActiveSpecialMoment().has_value(); }
    int getActiveSpecialMomentVossbergPercentage() const;  // -1: the usual chance
    int getSpecificVossbergPercentage(int index) const;

    bool hasShownSpecialMomentPopup = false;  // in this run of the program
};

}  // namespace game
