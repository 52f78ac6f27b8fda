#include "features/level/screen/SkipButtonPopup.h"

#include "features/level/config/LevelFlowConfigs.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"

namespace game {
namespace {

constexpr float ROOM_FOR_THE_SPEED_UP = 110;  // the speed-up button is at the bottom of the screen

}  // namespace

void SkipButtonPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("skipButton", _skipButton);
    b.need("skipText", _skipText);
}

void SkipButtonPopup::init() {
    UIBuilderPopup::init();
    _tweenMotion = [](BaseUIBuilderPopup& popup) { return NoTween(popup); };
    _skipButton->add<rt::Quad>().setAlpha(0);
    on(bus(), NotificationType::GAME_STATE_CHANGED, [this] { dismiss(); });
    tap(_skipButton, [this] {
        _skip();
        dismiss();
    });
}

void SkipButtonPopup::dismiss() {
    closePopUp(nullptr, _tweenMotion);
}

void SkipButtonPopup::centerPopup() {
    UIBuilderPopup::centerPopup();
    const rt::Rect whole = rt::Rect::of(stage()->size());
    const rt::Rect area = stage()->matrixTo(*_skipButton).apply(whole);
    rt::DisplayObject& quad = _skipButton->childAt(0);
    quad.setPosition(area.origin());
    quad.setSize(area.width, area.height);

    const auto& words = FirstTryWinConfigVO::get()->skipFanfarePosition;
    const auto side = [&](std::size_t axis, std::string_view first, std::string_view last) {
        return axis >= words.size() ? 0.f : words[axis] == first ? -0.5f : words[axis] == last ? 0.5f : 0.f;
    };
    rt::Rect room = stage()->matrixTo(*_skipText->parent()).apply(whole);
    if (QoLConfigVO::get()->speedKingEnabled()) room.height -= ROOM_FOR_THE_SPEED_UP;
    _skipText->setPosition(room.center() +
                           rt::Point{side(0, "left", "right") * (room.width - _skipText->box().width),
                                     side(1, "top", "bottom") * (room.height - _skipText->box().height)});
}

}  // namespace game
