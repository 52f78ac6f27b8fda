#pragma once
#include "ui/developer/BasePopupDev.h"

namespace game {

// Which weights the tuning has changed in this round, and to what.
class PIDWeightsDEVPopup : public BasePopupDev {
public:
    explicit PIDWeightsDEVPopup(rt::Value pidValues) : _pidValues(std::move(pidValues)) {}

private:
    void build() override;

    const rt::Value _pidValues;
};

}  // namespace game
