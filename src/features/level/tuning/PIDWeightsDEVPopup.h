#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Shows which weights the tuning has changed in this round, and their new values.
class PIDWeightsDEVPopup : public FormPopup {
public:
    explicit PIDWeightsDEVPopup(rt::Value pidValues)
        : FormPopup("", {460, 620}), _pidValues(std::move(pidValues)) {}

private:
    void build() override;

    const rt::Value _pidValues;
};

}  // namespace game
