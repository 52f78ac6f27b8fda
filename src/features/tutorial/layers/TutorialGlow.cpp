#include "features/tutorial/layers/TutorialGlow.h"

#include "runtime/clock/Tween.h"
#include "ui/boardview/EffectTools.h"

namespace game {

void TutorialGlow::build() {
    constexpr rt::Ease EVEN = rt::ease::Linear;
    Container::build();
    setName("tutorial_glow");
    setTouchable(false);
    rt::Image& glow = addChild(centredImage(IMAGE_GLOW_NAME));
    for (const float turn : {1.f, -1.f}) {
        rt::Image& sparkle = addChild(centredImage(IMAGE_SPARK_NAME));
        sparkle.setScale(glow.width() / sparkle.width());
        tween(sparkle, 1).rotation(turn).ease(EVEN).endless();
    }
    tween(glow, 0.5).scale(0.7f).ease(EVEN).then([this] {
        rt::Timeline& pulse = timeline();
        pulse.append(childAt(0), 0.83).scale(0.95f).ease(rt::ease::Linear);
        pulse.append(childAt(0), 0.5).scale(0.7f).ease(rt::ease::Linear);
        pulse.endless();
    });
}

void UIGlowOverlay::build() {
    Container::build();
    for (const hole::Hole& hole : _holes) add<TutorialGlow>(hole::boundsOf(hole));
}

}  // namespace game
