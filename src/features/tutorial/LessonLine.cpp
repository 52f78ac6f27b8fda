#include "features/tutorial/LessonLine.h"

#include "runtime/clock/Tween.h"
#include "services/bus/BoardEventType.h"

namespace game {

void LessonLine::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("picture", _picture);
    b.need("text", _text);
}

void LessonLine::build() {
    constexpr float OUT_OF_SIGHT = 90;
    UIBuilderUIElement::build();
    _picture->setTexture(texture(_lesson["picture"].text()), rt::Image::Fit::KeepSize);
    _text->setText(localized(_lesson["text"].text()));

    setY(OUT_OF_SIGHT);
    once(bus(), BoardEventType::BOARD_SLIDE_IN_COMPLETE,
         [this] { tween(0.35).y(0).ease(rt::ease::BackOut); });
    on(bus(), NotificationType::GAME_STATE_CHANGED, [this](const std::string& state) {
        if (state != "match_mgr_gamePlaying") tween(0.2).y(OUT_OF_SIGHT).ease(rt::ease::QuadIn);
    });
}

}  // namespace game
