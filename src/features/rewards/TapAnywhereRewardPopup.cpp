#include "features/rewards/TapAnywhereRewardPopup.h"

#include "features/rewards/Celebration.h"
#include "features/rewards/RewardElement.h"
#include "runtime/display/Quad.h"
#include "runtime/touch/Touch.h"

#include <numbers>

namespace game {

static constexpr float GAP = 10;

TapAnywhereRewardPopup::TapAnywhereRewardPopup(Rewards rewards, rt::Action callback)
    : UIBuilderPopup(NAME, "all_rewards_popup", BackKey::Closes), _rewards(std::move(rewards)) {
    _isPriority = true;
    _kind = Kind::Reward;
    setExitCallback(std::move(callback));
}

void TapAnywhereRewardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("layoutContainer", _layoutContainer);
    b.need("glowImage", _glowImage);
}

void TapAnywhereRewardPopup::init() {
    UIBuilderPopup::init();
    placeRewards();
    constexpr float HALF_TURN = std::numbers::pi_v<float>;
    tween(*_glowImage, 5)
        .from(rt::Property::Rotation, -HALF_TURN)
        .rotation(HALF_TURN)
        .ease(rt::ease::Linear)
        .endless();
    tween(*_glowImage, 3).scale(_glowImage->scale() * 1.05f).ease(rt::ease::Linear).yoyo().endless();
}

// Up to six tiles stand in rows of three. If there are more, they get smaller, so that two rows are enough.
void TapAnywhereRewardPopup::placeRewards() {
    const int count = int(_rewards.size());
    const int perRow = std::max(3, (count + 1) / 2);
    const float room = _layoutContainer->box().width;
    const float width = std::floor(count == 1 ? room / 2 : (room - float(perRow - 1) * GAP) / float(perRow));
    _layoutContainer->setArrangement({.kind = rt::Arrangement::Flow,
                                      .gap = GAP,
                                      .hAlign = rt::HAlign::Center,
                                      .vAlign = rt::VAlign::Center});

    double delay = 0.35;
    for (const RewardDef& reward : _rewards) {
        auto& tile = _layoutContainer->add<RewardElement>(reward, RewardElement::TILE_LAYOUT);
        tile.scaleToWidth(width);
        tween(tile, 0.2).from(rt::Property::Alpha, 0).delay(delay);
        after(delay,
              [tile = rt::Weak(tile)] { tile.with([](RewardElement& shown) { shown.bounceAnimation(); }); });
        delay += 0.12;
    }
}

void TapAnywhereRewardPopup::postInit() {
    UIBuilderPopup::postInit();
    playLayoutTweens("onOpen");
    Celebration::begin(addParticleField());
}

void TapAnywhereRewardPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    constexpr float ANY_WINDOW = 20'000;
    auto& cover = add<rt::Quad>(ANY_WINDOW, ANY_WINDOW, 0);
    cover.setName("tapAnywhere");
    cover.setAlpha(0);
    cover.alignPivot();
    cover.setPosition(_sprite->bounds().center());
    on(cover, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began) closePopUp();
    });
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

rt::Ref<rt::DisplayObject> TapAnywhereRewardPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(Celebration::DIMMING);
}

}  // namespace game
