/*
 * Fills the simple popups with texts and decides what follows when they close. QuestionPopup
 * gathers its answer while open and hands it over on exit; the sign-in question builds on it. The
 * others configure a generic popup through its texts, kind and exit callback.
 */
#include "standin/StandInPopups.h"

#include "player/User.h"
#include "standin/Rewards.h"

namespace game {

// Ties the members to the named parts of the layout; init uses all of them without a null check,
// so it must run after this.
void QuestionPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header", _header);
    b.need("body", _body);
    b.need("yesText", _yesText);
    b.need("noText", _noText);
    b.need("yesButton", _yesButton);
    b.need("noButton", _noButton);
}

void QuestionPopup::init() {
    UIBuilderPopup::init();
    _header->setText(localized(_keys.header));
    _body->setText(localized(_keys.body));
    _yesText->setText(localized(_keys.yes));
    _noText->setText(localized(_keys.no));
    tap(_noButton, [this] { closePopUp(); });
    tap(_yesButton, [this] {
        // Must be set before closing, because onExitCallback reads it. The no button leaves it
        // false, as does any other way out.
        _saidYes = true;
        closePopUp();
    });
}

void QuestionPopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    // The one place that answers, so a tap and the back key take the same path.
    _answer(_saidYes);
}

SaveYourProgressPopup::SaveYourProgressPopup(std::function<void()> connect)
    : QuestionPopup("SaveYourProgressPopup",
                    {"sign_in_label", "sign_in_body", "sign_in_label", "not_now_label"},
                    [connect = std::move(connect)](bool yes) {
                        // A refusal calls nothing, so the caller does not learn of it.
                        if (yes) connect();
                    }) {}

PrivacyPolicyPopup::PrivacyPolicyPopup(rt::Action accepted)
    : GenericPopup(localized("privacy_title"), localized("privacy_body"), localized("privacy_accept_label"),
                   [] { Singleton::user().acceptPrivacyPolicy(); }) {
    // The back key does not dismiss this popup.
    _backKey = BackKey::Ignored;
    // The acceptance is stored by the button's action, while `accepted` runs when the popup exits.
    setExitCallback(std::move(accepted));
}

OutOfLivesPopUp::OutOfLivesPopUp(std::string_view origin)
    : GenericImagePopup(NAME, {"heart", localized("no_hearts_title"), localized("no_hearts_body")}, nullptr),
      _origin(origin) {
    // The origin has been copied into a string by now, so the caller's view need not outlive the
    // popup.
    _kind = Kind::Lives;
}

// The amount is shown as a multiplier: 3 reads "x3". Nothing is added to the player's balance
// here.
RewardPopup::RewardPopup(const RewardDef& reward)
    : GenericImagePopup("RewardPopup",
                        {reward.asset, localized("success_title"), "x" + rt::numberToText(reward.amount)},
                        nullptr) {
    _kind = Kind::Reward;
    _isPriority = true;
}

VignettePopup::VignettePopup(std::string_view key, rt::Action closed)
    : GenericPopup("Hollowmere", localized(key)) {
    _kind = Kind::Vignette;
    setExitCallback([closed = std::move(closed)] {
        // The map hears that it is active again before the caller's own callback runs.
        bus().send(NotificationType::MAP_ACTIVATED);
        closed();
    });
}

}  // namespace game
