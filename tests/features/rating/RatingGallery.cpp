#include "features/rating/RateOurAppPopup.h"
#include "features/rating/RatingPopup.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

template <class Popup> auto after(std::vector<std::string> buttons = {}) {
    return [buttons](Player& game) {
        game.toHub(8);
        game.open<Popup>();
        for (const std::string& button : buttons) game.press(button);
    };
}

const Exhibit STARS{"stars", after<RatingPopup>()};
const Exhibit TWO_STARS{"two_stars", after<RatingPopup>({"starsButtons/1"})};
const Exhibit TWO_BUTTONS{
    "two_buttons", after<RatingPopup>(), {.documents = {{"RatingConfig", R"({"starsPopup": false})"}}}};
const Exhibit FEEDBACK{"feedback", after<RatingPopup>({"starsButtons/2", "submitBtn", "toggleButtons/1"})};
const Exhibit STORE_PAGE{"store_page", after<RatingPopup>({"submitBtn"})};
const Exhibit OLDER{"older", after<RateOurAppPopup>(), {.leave = [](Player& game) {
                        for (int step = 0; step < 2; ++step) game.press("noButton");
                    }}};
const Exhibit OLDER_NO{"older_no", after<RateOurAppPopup>({"noButton"})};

}  // namespace
