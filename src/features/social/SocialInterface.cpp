#include "features/social/SocialInterface.h"

#include "features/social/SignInPopups.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

std::string SocialInterface::socialId() const {
    return Singleton::gs().getIdentifier("socialId").toString();
}

bool FacebookManager::connected() const {
    return Singleton::socialInterface().isFacebookConnected();
}

void FacebookManager::logoutWithCallback(rt::Function<void(Outcome)> callback) {
    Singleton::gs().setIdentifier("socialId", "");
    callback(Outcome::SocialLogout);
}

void FacebookManager::loginWithCallback(const Login& login, rt::Function<void(Outcome)> callback) {
    const bool isForHearts =
        login.source == "social_connect_from_lives_popup";  // they wait for a loading overlay
    const auto answer = [this, isForHearts](bool yes, const rt::Function<void(Outcome)>& callback) {
        if (!yes) return callback(Outcome::SocialLoginCanceled);
        Singleton::gs().setIdentifier("socialId", "fb:local");
        send(SOCIAL_LOGIN);
        send(SOCIAL_READY);
        callback(Outcome::SocialReady);
        if (isForHearts)
            Singleton::notificationDispatcher().send(NotificationType::LOAD_OVERLAY_COMPLETED, {});
        after(SECONDS_TO_FIND_FRIENDS, [] { Singleton::notificationDispatcher().send(rt::COMPLETE); });
    };
    rt::make<QuestionPopup>(
        rt::Name("SignInPopup"),
        QuestionPopup::Keys{"sign_in_label", "sign_in_body", "sign_in_label", "not_now_label"},
        guarded([answer, callback = std::move(callback)](bool yes) { answer(yes, callback); }))
        ->displayPopUp();
}

}  // namespace game
