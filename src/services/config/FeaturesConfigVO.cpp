#include "services/config/FeaturesConfigVO.h"

#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"

namespace game {

// `album` and `dailyLogin` must be objects. If a delta replaces one of them by anything else, such as false,
// that is a mistake, and the packaged settings are used.
void FeaturesConfigVO::afterRead(const rt::Value&) {
    const rt::Value& packaged = Singleton::bootstrapConfig().stored(ConfigsNames::FEATURES_CONFIG);
    for (const auto& [name, settings] : {std::pair{"album", &album}, {"dailyLogin", &dailyLogin}})
        if (!settings->isObject() && !settings->isNothing())
            *settings = packaged[name].isObject() ? packaged[name] : rt::Value::object();
}

const rt::FieldList& FeaturesConfigVO::fields() {
    using F = FeaturesConfigVO;
    static const rt::FieldList list{
        {"ab", &F::ab},
        {"ul_first_purchase_enabled", &F::ul_first_purchase_enabled},
        {"ul_first_purchase_timeframe", &F::ul_first_purchase_timeframe},
        {"ul_first_purchase_level_req", &F::ul_first_purchase_level_req},
        {"ul_purchase_bonus_enabled", &F::ul_purchase_bonus_enabled},
        {"ul_purchase_bonus_cooldown", &F::ul_purchase_bonus_cooldown},
        {"ul_purchase_bonus_min_value", &F::ul_purchase_bonus_min_value},
        {"ul_happy_hour_start", &F::ul_happy_hour_start},
        {"ul_happy_hour_expiration", &F::ul_happy_hour_expiration},
        {"ul_bonus_ms", &F::ul_bonus_ms},
        {"dailyBonusEnabled", &F::dailyBonusEnabled},
        {"dailyBonusResetTime", &F::dailyBonusResetTime},
        {"dailyBonusMinLevel", &F::dailyBonusMinLevel},
        {"dailyBonusNormalLoot", &F::dailyBonusNormalLoot},
        {"dailyBonusJackpotLoot", &F::dailyBonusJackpotLoot},
        {"dailyLogin", &F::dailyLogin},
        {"powerup_direction_change", &F::powerup_direction_change},
        {"minTargetForMorph", &F::minTargetForMorph},
        {"krzdGreaseSwarm", &F::krzdGreaseSwarm},
        {"krzdAnimationDuration", &F::krzdAnimationDuration},
        {"enable_krzd_view_timeout", &F::enable_krzd_view_timeout},
        {"particle_force_spawn", &F::particle_force_spawn},
        {"particle_spawn_ratio_limiter", &F::particle_spawn_ratio_limiter},
        {"scoreRemoval", &F::scoreRemoval},
        {"hard_level_spinner_enabled", &F::hard_level_spinner_enabled},
        {"hard_level_premium_spin_enabled", &F::hard_level_premium_spin_enabled},
        {"hardLevelRespinStoreObject", &F::hardLevelRespinStoreObject},
        {"purchasableExtraRewards", &F::purchasableExtraRewards},
        {"extraRewardsCost", &F::extraRewardsCost},
        {"post_game_video_ad_reward", &F::post_game_video_ad_reward},
        {"lifeLost", &F::lifeLost},
        {"oomDualButton", &F::oomDualButton},
        {"aysDualButton", &F::aysDualButton},
        {"useXOnLosePopups", &F::useXOnLosePopups},
        {"keepPlayingExtraMovesMode", &F::keepPlayingExtraMovesMode},
        {"notchMultiplier", &F::notchMultiplier},
        {"seasonal_skin", &F::seasonal_skin},
        {"newSessionEnabled", &F::newSessionEnabled},
        {"popupLimiterMaxAmount", &F::popupLimiterMaxAmount},
        {"new_collection_popup_enabled", &F::new_collection_popup_enabled},
        {"new_collection_popup_cooldown", &F::new_collection_popup_cooldown},
        {"quest_pool_world_buffer", &F::quest_pool_world_buffer},
        {"vignettesEnabled", &F::vignettesEnabled},
        {"enableTutorialSkipButton", &F::enableTutorialSkipButton},
        {"narrative", &F::narrative},
        {"dioramaProgression", &F::dioramaProgression},
        {"album", &F::album},
        {"avatarFeature", &F::avatarFeature},
        {"eventRebalance", &F::eventRebalance},
        {"eventsRewardPopup", &F::eventsRewardPopup},
        {"checkRewardsUI", &F::checkRewardsUI},
        {"touchableRewardBubbles", &F::touchableRewardBubbles},
        {"checkForCorruptEventData", &F::checkForCorruptEventData},
        {"storeVariant", &F::storeVariant},
        {"storeTutorial", &F::storeTutorial},
        {"freeBoxEnabled", &F::freeBoxEnabled},
        {"freeBoxMinLevel", &F::freeBoxMinLevel},
        {"boxResetTime", &F::boxResetTime},
        {"maxUraniumStoreItems", &F::maxUraniumStoreItems},
        {"bundleFilter", &F::bundleFilter},
        {"bundleInStore", &F::bundleInStore},
        {"show_coinstore_bundle", &F::show_coinstore_bundle},
        {"coinstore_bundle_min_level", &F::coinstore_bundle_min_level},
        {"enableAds", &F::enableAds},
        {"criteriaAdsEnabled", &F::criteriaAdsEnabled},
        {"enableNotifications", &F::enableNotifications},
        {"notification_revamp_enable", &F::notification_revamp_enable},
        {"expandableNotifications", &F::expandableNotifications},
        {"show_privacy_policy", &F::show_privacy_policy},
        {"showATTPopup", &F::showATTPopup},
        {"promo_codes", &F::promo_codes},
        {"helpshift_enabled", &F::helpshift_enabled},
        {"enableTovrel", &F::enableTovrel},
        {"cs_url", &F::cs_url},
        {"tos_url", &F::tos_url},
        {"siwaDeleteAccountURL", &F::siwaDeleteAccountURL},
        {"buttonsTracking", &F::buttonsTracking},
        {"sendATTInfoLogsToKibana", &F::sendATTInfoLogsToKibana},
        {"hockey_crash_history", &F::hockey_crash_history},
        {"subtle_missing_texture", &F::subtle_missing_texture},
    };
    return list;
}

}  // namespace game
