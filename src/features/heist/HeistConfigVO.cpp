#include "features/heist/HeistConfigVO.h"

namespace game {

Config<HeistConfigVO> HeistConfigVO::get() {
    return BootstrapConfig::getConfig<HeistConfigVO>(ConfigsNames::HEIST_CONFIG);
}

// For these two members, 0 in the document means the default.
void HeistConfigVO::afterRead(const rt::Value&) {
    const HeistConfigVO usual{};
    if (tooltipDuration == 0) tooltipDuration = usual.tooltipDuration;
    if (animationSpeedUp == 0) animationSpeedUp = usual.animationSpeedUp;
}

const rt::FieldList& HeistConfigVO::fields() {
    using C = HeistConfigVO;
    static const rt::FieldList list{
        {"active", &C::active},
        {"levelGate", &C::levelGate},
        {"freeHeistResetTime", &C::freeHeistResetTime},
        {"freeHeistNotificationCap", &C::freeHeistNotificationCap},
        {"entryEquipmentCost", &C::entryEquipmentCost},
        {"equipmentBundles", &C::equipmentBundles},
        {"maxVaults", &C::maxVaults},
        {"maxDoors", &C::maxDoors},
        {"goldenVaults", &C::goldenVaults},
        {"avoidVossberg", &C::avoidVossberg},
        {"rewardSystem", &C::rewardSystem},
        {"fixedRewardSystemVossbergPercentage", &C::fixedRewardSystemVossbergPercentage},
        {"filters", &C::filters},
        {"specialMoments", &C::specialMoments},
        {"keepPlayingTierType", &C::keepPlayingTierType},
        {"keepPlayingTiers", &C::keepPlayingTiers},
        {"keepPlayingTiersPayer", &C::keepPlayingTiersPayer},
        {"keepPlayingRecharge", &C::keepPlayingRecharge},
        {"keepPlayingRechargePayer", &C::keepPlayingRechargePayer},
        {"floorDisplayed", &C::floorDisplayed},
        {"animationSpeedUp", &C::animationSpeedUp},
        {"numberColors", &C::numberColors},
        {"heistSkin", &C::heistSkin},
        {"heistArmatureDefault", &C::heistArmatureDefault},
        {"heistArmatureSkin", &C::heistArmatureSkin},
        {"heistLayoutSkin", &C::heistLayoutSkin},
        {"showSeasonCoverOnMap", &C::showSeasonCoverOnMap},
        {"seasonalDescriptionKey", &C::seasonalDescriptionKey},
        {"hints", &C::hints},
        {"randomTooltipPercentage", &C::randomTooltipPercentage},
        {"tooltipDuration", &C::tooltipDuration}};
    return list;
}

const rt::FieldList& HeistConfigVO::NumberColors::fields() {
    static const rt::FieldList list{{"currentVault", &NumberColors::currentVault},
                                    {"unCurrentVault", &NumberColors::unCurrentVault},
                                    {"goldenVault", &NumberColors::goldenVault}};
    return list;
}

const rt::FieldList& HeistConfigVO::TrapChance::fields() {
    static const rt::FieldList list{
        {"baseChance", &TrapChance::baseChance},
        {"distanceFromLastGoldenVault", &TrapChance::distanceFromLastGoldenVault},
        {"enoughCoinsToKeepPlaying", &TrapChance::enoughCoinsToKeepPlaying},
        {"lostLastVault", &TrapChance::lostLastVault},
        {"previousHeistLostInSameVault", &TrapChance::previousHeistLostInSameVault},
        {"isPayer", &TrapChance::isPayer},
        {"keepPlayingButtonPressed", &TrapChance::keepPlayingButtonPressed}};
    return list;
}

const rt::FieldList& HeistSpecialMoment::fields() {
    using M = HeistSpecialMoment;
    static const rt::FieldList list{{"startTime", &M::startTime},
                                    {"endTime", &M::endTime},
                                    {"table", &M::table},
                                    {"vossbergPercentage", &M::vossbergPercentage},
                                    {"specialMomentText", &M::specialMomentText},
                                    {"specialMomentDescriptionText", &M::specialMomentDescriptionText}};
    return list;
}

}  // namespace game
