#include "features/rating/RateOurAppPopup.h"

#include "services/device/Ratings.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{RateOurAppPopup::NAME,
                                       [](const PopupContext&) { return rt::make<RateOurAppPopup>(); }};

void RateOurAppPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("speech", _speech);
    b.need("noText", _noText);
    b.need("yesText", _yesText);
    b.need("noButton", _noButton);
    b.need("yesButton", _yesButton);
    b.need("goodOrlo", _goodOrlo);
    b.need("badOrlo", _badOrlo);
}

void RateOurAppPopup::init() {
    UIBuilderPopup::init();
    say(Mood::Pleased, "rate_text_0", "nah_button_label", "yes_button_label");
    tap(_noButton,
        [this] { _askedForRating ? closePopUp() : askForRating(Mood::Disappointed, "rate_text_2"); });
    tap(_yesButton, [this] { _askedForRating ? rate() : askForRating(Mood::Pleased, "rate_text_1"); });
}

void RateOurAppPopup::say(Mood mood, const char* speech, const char* no, const char* yes) {
    _goodOrlo->setVisible(mood == Mood::Pleased);
    _badOrlo->setVisible(mood == Mood::Disappointed);
    _speech->setText(localized(speech));
    _noText->setText(localized(no));
    _yesText->setText(localized(yes));
}

void RateOurAppPopup::askForRating(Mood mood, const char* speech) {
    _askedForRating = true;
    say(mood, speech, "button_no", "ok_button_label");
    playLayoutTweens("onAnswer");
}

void RateOurAppPopup::rate() {
    closePopUp();
    Ratings::rateApp();
    Singleton::user().setRatedApp(true);
}

}  // namespace game
