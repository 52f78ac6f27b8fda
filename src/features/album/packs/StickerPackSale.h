#pragma once
#include "features/album/AlbumConfig.h"

namespace game {

// Sells a pack through the purchase flow: price and stickers change hands in one turn, and then it is opened
// on screen. A pack with nothing left for this player is refused. `answered` runs once, whatever comes of it.
void buyStickerPack(const StickerPackStoreItemVO&, std::function<void()> answered = nullptr);

}  // namespace game
