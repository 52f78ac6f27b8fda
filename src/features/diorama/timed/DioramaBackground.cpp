#include "features/diorama/timed/DioramaBackground.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/diorama/timed/DioramaManager.h"
#include "services/bus/DioramaNotifications.h"

#include <algorithm>

namespace game {

using namespace NotificationType;

void DioramaSticker::build() {
    DioramaSlot::build();
    _stickerButton->setPosition(_buttonPlace.origin() - position());
    _stickerButton->setSize(_buttonPlace.width, _buttonPlace.height);
    on(bus(), DIORAMA_STICKER_RESET, [this](const std::string& id) {
        if (id.empty() || id == stickerId()) _stickerContainer->setVisible(false);
    });
}

DioramaBackground::DioramaBackground(const DioramaDef& def)
    : DioramaScene("DioramaBackground", def.dioramaLayout()), _def(def) {}

void DioramaBackground::build() {
    DioramaScene::build();
    // If a bought pack is still to be shown, the stickers are placed after that. Otherwise, all that the
    // player owns are there at once, without an animation.
    if (DioramaRecord::pendingRewards().empty()) placeOwnedStickers();

    const rt::Value owned = Singleton::dioramaManager().getUnlockedStickers();
    for (const std::string& id : _def.stickers) {
        rt::DisplayObject *art = _container->childByName(id),
                          *button = _container->childByName(id + "_Button");
        if (art && button)
            _slots.push_back(
                rt::make<DioramaSticker>(*art, owned[id]["unlockAnimation"].toBool(), button->bounds())
                    .get());
    }
    on(bus(), DIORAMA_UNLOCK_STICKER_ANIMATION_START, [this](const std::string& id) { onStickerStart(id); });
}

void DioramaBackground::placeOwnedStickers() {
    DioramaManager& manager = Singleton::dioramaManager();
    for (const std::string& id : manager.getUnShowedStickers(_def)) manager.markStickerAsPlaced(id);
    if (_def.state->hasAllStickers() && !manager.isDioramaClaimed(_def))
        _unshownRewards = manager.claimDioramaRewards(_def);
}

void DioramaBackground::onStickerStart(std::string_view stickerId) {
    const auto slot = std::ranges::find(_slots, stickerId, &DioramaSlot::stickerId);
    if (slot != _slots.end() && !(*slot)->shown()) {
        ++_stickersInTheAir;
        (*slot)->unlockSticker(guarded([this] { onStickerLanded(); }));
    }
    placeOwnedStickers();
}

void DioramaBackground::onStickerLanded() {
    if (--_stickersInTheAir > 0) return;
    if (_def.isTimed() || !Singleton::dioramaManager().nextDiorama() || !Singleton::networkAvailable())
        showRewards();
    bus().send(DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::STICKER_ANIMATION);
}

void DioramaBackground::showRewards() {
    Singleton::rewardGeneralSystem().showPopup(std::exchange(_unshownRewards, {}),
                                               {.mode = RewardShow::First});
}

void DioramaBackground::swapAnimation(int nextDioramaId) {
    const bool ranOut = _def.state->currentState() == DioramaState::DIORAMA_STATE_TIME_UP_INCOMPLETE;
    playSwap(_def.id, ranOut ? Framed::No : Framed::Yes, [this, nextDioramaId] {
        DioramaManager& manager = Singleton::dioramaManager();
        manager.unlockDiorama(*manager.getDioramaById(nextDioramaId));
        manager.setCurrentDioramaId(nextDioramaId);
        bus().send(DIORAMA_PRE_ANIMATION_COMPLETE, DioramaAnimationOrder::SWAP_ANIMATION);
        showRewards();
        bus().send(DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::SWAP_ANIMATION);
    });
}

}  // namespace game
