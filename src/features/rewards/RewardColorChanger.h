// The colours in which a reward of each rarity is revealed.
#pragma once
#include "runtime/display/Container.h"

namespace game {

struct RewardColor {
    rt::Color starFlashPS, starExplotion, claimGlow, mysteryBoxGlow, glow, background;
};

namespace RewardColorChanger {

constexpr std::string_view RARITY_COMMON = "common", RARITY_UNCOMMON = "uncommon", RARITY_RARE = "rare",
                           RARITY_HOLO = "holo";

RewardColor getRewardColors(std::string_view rarity);  // "superRare" looks like rare, others like common
inline void setImageColor(rt::DisplayObject& imageOrWhiteQuad, rt::Color color) {
    imageOrWhiteQuad.setTint(color);
}
void setChildImageColor(rt::Container&, std::string_view childName, rt::Color);
void setChildrenImageColor(rt::Container&, rt::Color);

// The effects round the rewards in a popup.
struct Stage {
    rt::DisplayObject& backdrop;
    rt::Container &glowBackground, &starsFlash, &starsOver, &starsBelow;
};
void tintStage(std::string_view rarity, const Stage&);

}  // namespace RewardColorChanger
}  // namespace game
