#pragma once
#include "features/album/AlbumConfig.h"

namespace game {

// The offer, cut down to as many stickers as the pack can surely yield, at the same price each.
StickerPackStoreItemVO whatCanBeFilled(StickerPackStoreItemVO offer);

// Sells a pack through the purchase flow: price and stickers change hands in one turn, and then it is opened
// on screen. A pack that could not be filled is refused. `answered` is called once, bought or not.
void buyStickerPack(const StickerPackStoreItemVO&, std::function<void()> answered = nullptr);

}  // namespace game
