#include "features/rewards/RewardColorChanger.h"

namespace game::RewardColorChanger {

RewardColor getRewardColors(std::string_view rarity) {
    if (rarity == RARITY_RARE || rarity == "superRare" || rarity == "super_rare")
        return {0xffbe8b, 0xfff379, 0xffefbd, 0xffefbd, 0xffd18e, 0x00070c};
    if (rarity == RARITY_UNCOMMON) return {0xc2faf5, 0xc2faf5, 0xffffff, 0xffffff, 0xb1eed8, 0x001214};
    if (rarity == RARITY_HOLO) return {0xb3fbd6, 0xe3cffb, 0xe3cffb, 0xe3fdfc, 0xe3cffb, 0x07000e};
    return {0xfff893, 0xfff893, 0xffffff, 0xffffff, 0xffcc95, 0x00070c};
}

void setChildImageColor(rt::Container& container, std::string_view childName, rt::Color color) {
    if (rt::DisplayObject* child = container.find(childName)) child->setTint(color);
}

void setChildrenImageColor(rt::Container& container, rt::Color color) {
    for (const auto& child : container.children()) child->setTint(color);
}

void tintStage(std::string_view rarity, const Stage& stage) {
    const RewardColor colors = getRewardColors(rarity);
    setImageColor(stage.backdrop, colors.background);
    setChildImageColor(stage.glowBackground, "mysteryBoxGlow", colors.mysteryBoxGlow);
    setChildImageColor(stage.glowBackground, "claimGlow", colors.claimGlow);
    setChildImageColor(stage.glowBackground, "glow", colors.glow);
    setChildrenImageColor(stage.starsFlash, colors.starFlashPS);
    setChildrenImageColor(stage.starsOver, colors.starExplotion);
    setChildrenImageColor(stage.starsBelow, colors.starExplotion);
}

}  // namespace game::RewardColorChanger
