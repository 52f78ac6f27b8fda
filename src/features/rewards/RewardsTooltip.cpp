#include "features/rewards/RewardsTooltip.h"

#include "features/rewards/RewardRows.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Touch.h"

namespace game {
void RewardsTooltip::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("rewardsBubble", _rewardsBubble);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("tip", _tip);
    b.need("touch", _touch);
}

void RewardsTooltip::build() {
    UIBuilderUIElement::build();
    arrangeRewards(*_rewardsLayout, _rewards);
    once(*this, rt::ADDED_TO_STAGE, [this] {
        place();
        animateIn();
    });
}

void RewardsTooltip::place() {
    const rt::Ref<rt::DisplayObject> reference = _reference.lock();
    if (!reference) return;
    const rt::Rect at = reference->boundsIn(*_sprite);
    const rt::Rect window = stage()->matrixTo(*_sprite).apply(rt::Rect::of(stage()->size()));
    _touch->setPosition(window.center());

    constexpr float CORNER = 40;
    const rt::Rect box = _rewardsBubble->localBounds();
    const float bubble = box.height / 2, tip = 0.8f * _tip->height(), reach = box.width / 2 - CORNER;
    const float away = tip + bubble + _yOffset;
    const bool below = at.bottom() + away + bubble <= window.bottom();
    _rewardsBubble->setPosition(std::clamp(window.center().x, at.center().x - reach, at.center().x + reach),
                                below ? at.bottom() + away : at.y - away);
    _tip->setPosition(at.center().x - _rewardsBubble->x(), (below ? -1.f : 1.f) * (bubble + tip / 2));
    _tip->setRotation(below ? rt::PI : 0);
    _tip->setVisible(true);
}

void RewardsTooltip::animateIn() {
    const float scale = _rewardsBubble->scale();
    _rewardsBubble->setScale(0);
    tween(*_rewardsBubble, SECONDS).scale(scale).ease(rt::ease::BackOut).then([this] {
        if (_closing == Closing::ByOwner) return;
        _untilItCloses.on(*_touch, rt::TOUCH, [this](const rt::Touch& touch) {
            if (touch.phase == rt::TouchPhase::Began) animateOut();
        });
        _untilItCloses.after(SECONDS_SHOWN, [this] { animateOut(); });
    });
}

void RewardsTooltip::animateOut() {
    if (std::exchange(_isLeaving, true)) return;
    _untilItCloses.end();
    tween(*_rewardsBubble, SECONDS).scale(0).ease(rt::ease::BackIn).then([this] { removeFromParent(); });
}

}  // namespace game
