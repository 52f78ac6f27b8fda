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

void FacebookManager::loginWithCallback(const Login&, rt::Function<void(Outcome)> callback) {
    const auto answer = [this](bool yes, const rt::Function<void(Outcome)>& callback) {
        if (!yes) return callback(Outcome::SocialLoginCanceled);
        Singleton::gs().setIdentifier("socialId", "fb:local");
        send(SOCIAL_LOGIN);
        send(SOCIAL_READY);
        callback(Outcome::SocialReady);
        after(SECONDS_TO_FIND_FRIENDS, [] { Singleton::notificationDispatcher().send(rt::COMPLETE); });
    };
    rt::make<QuestionPopup>(
        rt::Name("SignInPopup"),
        QuestionPopup::Keys{"sign_in_label", "sign_in_body", "sign_in_label", "not_now_label"},
        guarded([answer, callback = std::move(callback)](bool yes) { answer(yes, callback); }))
        ->displayPopUp();
}

}  // namespace game
