#pragma once
#include "features/album/AlbumConfig.h"

namespace game {

// As many stickers as the album is sure to take, each at the offer's price.
StickerPackStoreItemVO whatCanBeFilled(StickerPackStoreItemVO offer);

// Sells a pack through the purchase flow: price and stickers change hands in one turn, and then it is opened
// on screen. A pack that could not be filled is refused. `answered` runs once, whatever comes of it.
void buyStickerPack(const StickerPackStoreItemVO&, std::function<void()> answered = nullptr);

}  // namespace game
