#include "features/tutorial/LessonLine.h"

#include "runtime/clock/Tween.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoosterNotifications.h"

namespace game {
namespace {

constexpr float OUT_OF_SIGHT = 100;
constexpr double READING_SECONDS = 5;

}  // namespace

void LessonLine::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("picture", _picture);
    b.need("text", _text);
}

void LessonLine::build() {
    UIBuilderUIElement::build();
    _picture->setTexture(texture(_lesson["picture"].text()), rt::Image::Fit::KeepSize);
    _text->setText(localized(_lesson["text"].text()));

    setY(OUT_OF_SIGHT);
    once(bus(), BoardEventType::BOARD_SLIDE_IN_COMPLETE, [this] { arrive(); });
    on(bus(), NotificationType::GAME_STATE_CHANGED, [this](const std::string& state) {
        if (state != "match_mgr_gamePlaying") leave();
    });
}

void LessonLine::arrive() {
    tween(0.35).y(0).ease(rt::ease::BackOut);
    if (_stay == Stay::AllLevel) return;
    after(READING_SECONDS, [this] { leave(); });
    once(bus(), BoardEventType::CHANGE, [this] { leave(); });
    once(bus(), NotificationType::BOOSTER_SELECTED, [this] { leave(); });
}

void LessonLine::leave() {
    tween(0.2).y(OUT_OF_SIGHT).ease(rt::ease::QuadIn);
}

}  // namespace game
