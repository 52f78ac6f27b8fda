#include "ui/popups/BaseUIBuilderSlider.h"

#include "runtime/navigation/PopupLayer.h"
#include "services/sound/SoundIds.h"

namespace game {

namespace {
constexpr float OVERLAY_ALPHA = 0.5f;
}

void BaseUIBuilderSlider::postInit() {
    BaseUIBuilderPopup::postInit();
    playSound(SoundIds::SOUND_SLIDER_OPEN);
    const auto closeOnTap = [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Ended && !touch.cancelled) closePopUp();
    };
    on(*this, rt::TOUCH, closeOnTap);
    if (auto* overlay = rt::PopupLayer::current().overlayOf(*this)) on(*overlay, rt::TOUCH, closeOnTap);
}

void BaseUIBuilderSlider::onDisplayPopUpTweenComplete(rt::Action shown) {
    BaseUIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (!isClosing()) _countdown = after(DISPLAY_TIME, [this] { onCountDownComplete(); });
}

void BaseUIBuilderSlider::closePopUp(rt::Action closed, TweenMotion motion) {
    _countdown.cancel();
    BaseUIBuilderPopup::closePopUp(std::move(closed),
                                   motion ? std::move(motion) : TweenMotion(TweenOutToRight));
}

rt::Ref<rt::DisplayObject> BaseUIBuilderSlider::OverlayFactoryWithAlpha() {
    return makeOverlay(OVERLAY_ALPHA);
}

}  // namespace game
