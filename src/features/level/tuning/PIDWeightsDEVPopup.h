// STAND-IN
#pragma once
#include "data/formats/Json.h"
#include "ui/popups/GenericPopup.h"

namespace game {

// Shows the tuning's values as they come.
class PIDWeightsDEVPopup : public GenericPopup {
public:
    explicit PIDWeightsDEVPopup(const rt::Value& values) : GenericPopup("PID", rt::toJson(values)) {}
};

}  // namespace game
