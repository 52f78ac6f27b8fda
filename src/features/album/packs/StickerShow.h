// The common functions of the popups that show stickers.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/display/Container.h"

namespace rt {
class Image;
}

namespace game::StickerShow {

constexpr rt::Name STICKER_PACK_ANIMATION = "starPack_open";

// Makes a light sweep over a holo sticker; for a plain one, removes the light of the sticker shown before.
void shimmer(rt::Image& sticker, bool isHolo);
std::string_view soundOf(const RewardDef&);  // empty: no sound

// Fills "stickerName", "rarityText" and "rarityStars", as far as the layout has them.
void describe(rt::Container& layout, const RewardDef&);

}  // namespace game::StickerShow
