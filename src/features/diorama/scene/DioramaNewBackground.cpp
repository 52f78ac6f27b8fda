#include "features/diorama/scene/DioramaNewBackground.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/diorama/progression/Diorama.h"
#include "runtime/clock/Tween.h"
#include "services/bus/DioramaNotifications.h"
#include "ui/ContainerButton.h"

#include <algorithm>

namespace game {

using namespace NotificationType;

void DioramaStickerElement::build() {
    DioramaSlot::build();
    on(bus(), DIORAMA_STICKER_ANIMATION_START, [this](const std::string& id) {
        if (id != stickerId() || shown()) return;
        appear([] { bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::STICKER_PLACED); });
    });
}

void DioramaSpot::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("spotButton", _spotButton);
}

void DioramaSpot::build() {
    UIBuilderUIElement::build();
    tap(_spotButton, [this] { bubble(TAPPED); });
}

// Keeps the whole marker on the page, even if the sticker stands at its edge.
void DioramaSpot::moveTo(rt::Point foot) {
    constexpr float HALF_WIDTH = 66, PAGE = 640;
    setPosition(std::clamp(foot.x, HALF_WIDTH, PAGE - HALF_WIDTH), foot.y);
    tween(*this, 0.4).from(rt::Property::Alpha, 0).alpha(1).delay(0.5);
}

DioramaNewBackground::DioramaNewBackground(const IDioramaView& view)
    : DioramaScene("DioramaNewBackground", view.layout()), _claimedStickers(view.claimedStickers()) {}

void DioramaNewBackground::build() {
    DioramaScene::build();
    for (const auto& [id, record] : _claimedStickers.members()) {
        if (rt::DisplayObject* art = _container->childByName(id))
            _slots.push_back(rt::make<DioramaStickerElement>(*art, record["unlockAnimation"].toBool()).get());
    }
    _spot = &_container->add<DioramaSpot>();
    markNextSpot();
    on(*this, DioramaSlot::LANDED, [this] { markNextSpot(); });

    on(bus(), DIORAMA_STICKER_ANIMATION_START, [this](const std::string& id) {
        _spot->setVisible(false);
        // If the layout lacks this sticker, nothing lands, so the DioramaScreenFlow is continued from here.
        if (!std::ranges::count(_slots, id, &DioramaSlot::stickerId))
            bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::STICKER_PLACED);
    });
}

void DioramaNewBackground::markNextSpot() {
    const auto next = std::ranges::find(_slots, false, &DioramaSlot::shown);
    _spot->setVisible(next != _slots.end());
    if (next == _slots.end()) return;
    _spot->moveTo((*next)->foot());
}

void DioramaNewBackground::swapAnimation(int dioramaId, rt::Action onFinish) {
    playSwap(dioramaId, Framed::Yes, [onFinish = std::move(onFinish)] {
        bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::SWAP_DIORAMA_ANIMATION);
        if (onFinish) onFinish();
    });
}

}  // namespace game
