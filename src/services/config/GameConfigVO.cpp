#include "services/config/GameConfigVO.h"

#include "services/GameConfig.h"

#include <algorithm>

namespace game {

const rt::FieldList& CurrencyCap::fields() {
    static const rt::FieldList list{{"min", &CurrencyCap::min}, {"max", &CurrencyCap::max}};
    return list;
}

const rt::FieldList& GameConfigVO::fields() {
    static const rt::FieldList list{
        {"ab", &GameConfigVO::ab},
        {"maxEmbeddedEpisode", &GameConfigVO::maxEmbeddedEpisode},
        {"maxOTAEpisodes", &GameConfigVO::maxOTAEpisodes},
        {"doubleRainbowAnimationLockDelay", &GameConfigVO::doubleRainbowAnimationLockDelay},
        {"caps", &GameConfigVO::caps},
        {"visualCaps", &GameConfigVO::visualCaps},
        {"maxLives", &GameConfigVO::maxLives},
        {"maxLivesReward", &GameConfigVO::maxLivesReward},
        {"lifeReplenishTime", &GameConfigVO::lifeReplenishTime},
        {"initialCoins", &GameConfigVO::initialCoins},
        {"fbIncentiveRewardQty", &GameConfigVO::fbIncentiveRewardQty},
        {"siwaIncentiveRewardQty", &GameConfigVO::siwaIncentiveRewardQty},
        {"collectionsUnlock", &GameConfigVO::collectionsUnlock},
        {"fbConnectPopupLevel", &GameConfigVO::fbConnectPopupLevel},
        {"crashlyticsEnabled", &GameConfigVO::crashlyticsEnabled},
        {"exceptionConsoleEnabled", &GameConfigVO::exceptionConsoleEnabled},
        {"clearEventsUserState", &GameConfigVO::clearEventsUserState},
        {"analyticsValidatorEnabled", &GameConfigVO::analyticsValidatorEnabled},
        {"wrenlightRenderOnBackground", &GameConfigVO::wrenlightRenderOnBackground},
        {"pushNotesAskOnLoad", &GameConfigVO::pushNotesAskOnLoad},
        {"allowIntroSkip", &GameConfigVO::allowIntroSkip},
        {"branch_build", &GameConfigVO::branch_build},
        {"last_hash_commit", &GameConfigVO::last_hash_commit},
    };
    return list;
}

// There must be at least one world. A world has 20 levels, and levels above 9000 belong to events, so there
// are at most 450 worlds.
void GameConfigVO::afterRead(const rt::Value&) {
    constexpr int MOST_WORLDS = 450;
    maxEmbeddedEpisode = std::clamp(maxEmbeddedEpisode, 1, MOST_WORLDS);
}

void GameConfigVO::applyTo(GameConfig& game) const {
    const auto whenSet = [](auto& setting, auto value) {
        if (value > 0) setting = value;
    };
    whenSet(game.MAX_LIFE, maxLives);
    whenSet(game.MAX_LIFE_REWARD, maxLivesReward);
    whenSet(game.LIFE_REPLENISH_TIME, lifeReplenishTime);
    whenSet(game.INITIAL_COINS, initialCoins);
    whenSet(game.FB_INCENTIVE_REWARD_QTY, fbIncentiveRewardQty);
    whenSet(game.SIWA_INCENTIVE_REWARD_QTY, siwaIncentiveRewardQty);
    whenSet(game.COLLECTIONS_UNLOCK, collectionsUnlock);
    whenSet(game.FB_CONNECT_POPUP_LEVEL, fbConnectPopupLevel);
    whenSet(game.CRASHLYTICS_ENABLED, crashlyticsEnabled);
    whenSet(game.EXCEPTION_CONSOLE_ENABLED, exceptionConsoleEnabled);
    whenSet(game.CLEAR_EVENTS_USER_STATE, clearEventsUserState);
    whenSet(game.ANALYTICS_VALIDATOR_ENABLED, analyticsValidatorEnabled);
    whenSet(game.WRENLIGHT_RENDER_ON_BACKGROUND, wrenlightRenderOnBackground);

    game.PUSH_NOTES_ASK_ON_LOAD = pushNotesAskOnLoad;
    game.ALLOW_INTRO_SKIP = allowIntroSkip;
    game.BUILD_BRANCH = branch_build;
    game.LAST_HASH_COMMIT = last_hash_commit;
}

}  // namespace game
