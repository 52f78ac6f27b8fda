#include "features/settings/PrivacyPolicyPopup.h"

#include "services/player/User.h"

namespace game {

PrivacyPolicyPopup::PrivacyPolicyPopup(rt::Action accepted)
    : GenericPopup(localized("privacy_title"), localized("privacy_body"), localized("privacy_accept_label"),
                   [] { Singleton::user().acceptPrivacyPolicy(); }) {
    _backKey = BackKey::Ignored;
    setExitCallback(std::move(accepted));
}

}  // namespace game
