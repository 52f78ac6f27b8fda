#include "features/album/StickerFilteringController.h"

#include "features/album/StickerManager.h"

namespace game {

void StickerFilteringController::flip(bool& flag) {
    flag = !flag;
    _stickers = getStickers();
}

void StickerFilteringController::turnOffAllFilters() {
    _owned = _new = _favorite = false;
    _stickers.clear();
}

Stickers StickerFilteringController::getStickers() const {
    if (!hasFiltersEnabled()) return {};
    Stickers stickers = _album.getStickersUnlocked();
    std::erase_if(stickers, [this](const StickerDef* sticker) {
        return sticker->isHolo() != _holo || (_owned && !sticker->isPlaced()) ||
               (_new && sticker->isPlaced()) || (_favorite && !sticker->isFavourite());
    });
    return stickers;
}

Stickers StickerFilteringController::getUnplacedStickers() const {
    Stickers stickers = _album.getStickersUnlocked();
    std::erase_if(stickers, [](const StickerDef* sticker) { return sticker->isPlaced(); });
    return stickers;
}

}  // namespace game
