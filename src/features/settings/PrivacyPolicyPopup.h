// STAND-IN
#pragma once
#include "ui/popups/GenericPopup.h"

namespace game {

// One sentence, which can only be accepted.
class PrivacyPolicyPopup : public GenericPopup {
public:
    explicit PrivacyPolicyPopup(rt::Action accepted);
};

}  // namespace game
