// What the popups that show stickers have in common.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/display/Container.h"

namespace rt {
class Image;
}

namespace game::StickerShow {

constexpr rt::Name STICKER_PACK_ANIMATION = "starPack_open";

// Makes a light sweep over a holo sticker; a plain one loses the light of the sticker shown before it.
void shimmer(rt::Image& sticker, bool isHolo);
std::string_view soundOf(const RewardDef&);  // empty: no sound

// Fills those of "stickerName", "rarityText" and "rarityStars" that the layout has.
void describe(rt::Container& layout, const RewardDef&);

}  // namespace game::StickerShow
