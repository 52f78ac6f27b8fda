#pragma once
#include "features/album/AlbumConfig.h"

namespace game {

// Cuts the offer down to the stickers that this player can still get, and its price in proportion.
StickerPackStoreItemVO whatCanBeFilled(StickerPackStoreItemVO offer);

// Sells a pack through the purchase flow: takes the price and gives the stickers in one turn, then opens the
// pack on screen. Refuses a pack that could not be filled. `answered` runs once, bought or not.
void buyStickerPack(const StickerPackStoreItemVO&, std::function<void()> answered = nullptr);

}  // namespace game
