// STAND-IN
#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

struct RewardDef;

// Shows a reward; granting it is the caller's.
class RewardPopup : public GenericImagePopup {
public:
    explicit RewardPopup(const RewardDef&);
};

}  // namespace game
