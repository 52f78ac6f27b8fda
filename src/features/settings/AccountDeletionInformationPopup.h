// STAND-IN
#pragma once
#include "ui/popups/GenericPopup.h"

namespace game {

// An account is deleted by asking our staff.
class AccountDeletionInformationPopup : public GenericPopup {
public:
    explicit AccountDeletionInformationPopup(bool /*useScroller*/)
        : GenericPopup(localized("delete_account"), localized("delete_account_by_support")) {}
};

}  // namespace game
