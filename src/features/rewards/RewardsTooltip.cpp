#include "features/rewards/RewardsTooltip.h"

#include "features/rewards/RewardElement.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Touch.h"

namespace game {
namespace {

constexpr double SECONDS = 0.5;
constexpr std::size_t ONE_ROW = 5;

}  // namespace

void RewardsTooltip::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("rewardsBubble", _rewardsBubble);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("tip", _tip);
    b.need("touch", _touch);
}

void RewardsTooltip::build() {
    UIBuilderUIElement::build();
    layOutRewards();
    once(*this, rt::ADDED_TO_STAGE, [this] {
        place();
        animateIn();
    });
}

// One row, or two for a big bundle.
void RewardsTooltip::layOutRewards() {
    if (_rewards.empty()) return;
    const rt::Size room = _rewardsLayout->localBounds().size();
    _rewardsLayout->removeChildren();
    const int rows = _rewards.size() > ONE_ROW ? 2 : 1;
    const int columns = (int(_rewards.size()) + rows - 1) / rows;
    const rt::Size cell{room.width / float(columns), room.height / float(rows)};
    for (int i = 0; const RewardDef& reward : _rewards) {
        auto& element = _rewardsLayout->add<RewardElement>(reward, RewardElement::PLAIN_LAYOUT);
        const rt::Rect own = element.localBounds();
        element.setPivot(own.center());
        element.setScale(std::min(1.f, 0.9f * std::min(cell.width / own.width, cell.height / own.height)));
        const int row = i / columns, inThisRow = std::min(columns, int(_rewards.size()) - row * columns);
        element.setPosition((float(i % columns) - float(inThisRow - 1) / 2) * cell.width,
                            (float(row) - float(rows - 1) / 2) * cell.height);
        ++i;
    }
}

void RewardsTooltip::place() {
    const rt::Ref<rt::DisplayObject> reference = _reference.lock();
    if (!reference) return;
    const rt::Rect at = reference->boundsIn(*_sprite), bubble = _rewardsBubble->localBounds();
    const rt::Rect window = stage()->matrixTo(*_sprite).apply(rt::Rect::of(stage()->size()));
    _touch->setPosition(window.center());

    const float tipHeight = _tip->height(), reach = tipHeight + bubble.height + _yOffset;
    const bool below = at.bottom() + reach <= window.bottom();
    const float edge = below ? at.bottom() + _yOffset : at.y - _yOffset;
    const float away = below ? 1 : -1;

    _tip->setPosition(at.center().x, edge + away * tipHeight / 2);
    _tip->setScaleY(away * std::abs(_tip->scaleY()));
    _rewardsBubble->setPosition(window.center().x, edge + away * (tipHeight * 0.8f + bubble.height / 2));
}

void RewardsTooltip::animateIn() {
    const float scale = _rewardsBubble->scale();
    _rewardsBubble->setScale(0);
    tween(*_tip, SECONDS / 2).from(rt::Property::Alpha, 0).alpha(1);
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
    tween(*_tip, SECONDS / 2).alpha(0);
    tween(*_rewardsBubble, SECONDS).scale(0).ease(rt::ease::BackIn).then([this] { removeFromParent(); });
}

}  // namespace game
