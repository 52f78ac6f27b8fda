#include "features/level/popups/shared/RevampElement.h"

#include "features/rewards/FirstTryWinConfigVO.h"
#include "ui/effects/EffectManager.h"

namespace game {

void RevampElement::build() {
    UIBuilderUIElement::build();
    alignPivot();
}

rt::Tween& RevampElement::pulse(rt::DisplayObject& object) {
    object.setVisible(true);
    object.setAlpha(0);
    return tween(object, 0.5).alpha(1).ease(rt::ease::CubicOut).endless().yoyo();
}

void RevampElement::shake(rt::DisplayObject& object) {
    const auto config = FirstTryWinConfigVO::get();
    if (!config->shakeActive) return;
    EffectManager::instance().shakeMoveMultiple(object, float(config->shakingIntensity), config->shakingTimes,
                                                config->shakingDuration);
}

}  // namespace game
