#include "features/rewards/FirstTryWinManager.h"

#include "board/definitions/LevelDef.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/WinMultiplier.h"

namespace game {

static const SavedMembers FIRST_TRIES{"features.FirstTryWin",
                                      {{"firstLevel", Take::Offered},
                                       {"levelsPlayedTimes", Take::Further},
                                       {"retriesInLevel", Take::Further},
                                       {"history", Take::Earned},
                                       {"stars", Take::Earned},
                                       {"user1stTryWinLevel", Take::Further},
                                       {"ftuePopupWatched", Take::Further}}};

FirstTryWinManager& Singleton::firstTryWinManager() {
    return service<FirstTryWinManager>();
}

std::optional<int> User::starsByFirstWin(int levelId) const {
    if (!Singleton::firstTryWinManager().enabledOnLevel(levelId)) return std::nullopt;
    const bool wonLevelOne = levelId == 1 && (getLevelScore(1) > 0 || unlockedLevelId() > 1);
    return FirstTryWinManager::getStarsByWinAttempt(wonLevelOne ? 1 : getFirstWinAttemptRevamp(levelId));
}

bool FirstTryWinManager::enabled() const {
    const auto config = firstTryWinConfig();
    return config->enabled && Singleton::user().unlockedLevelId() >= config->minLevel;
}

bool FirstTryWinManager::isValidFlow(const LevelDef& level) const {
    return Singleton::sessionFlags().minimapCurrentFlow.empty() && level.source.empty();
}

bool FirstTryWinManager::paysStars(const LevelDef& level) const {
    return enabled() && (Singleton::sessionFlags().isEoCLevel || isValidFlow(level));
}

int FirstTryWinManager::getLevelAttempt(int levelId) const {
    return levelId == 1 ? 1 : Singleton::user().getLevelValue("statsAttempts", levelId);
}

int FirstTryWinManager::getFirstWinAttempt(int levelId) const {
    return levelId == 1 ? 1 : Singleton::user().getFirstWinAttemptRevamp(levelId);
}

bool FirstTryWinManager::wasWonBefore(int levelId) const {
    const int firstWin = getFirstWinAttempt(levelId);
    return levelId == 1 || (firstWin != 0 && firstWin != getLevelAttempt(levelId));
}

void FirstTryWinManager::setFirstWinAttempt(int levelId, int attempt) {
    // Saves at least 1, because 0 means "never won". For level 1, `attempt` is 0, as its attempts are not
    // counted. The check for level 0 makes no difference: User saves nothing for that level.
    Singleton::user().setFirstWinAttemptRevamp(levelId, levelId == 0 ? 1 : std::max(attempt, 1));
}

int FirstTryWinManager::getLevelAttemptFinalValue(int levelId, int attemptOffset) const {
    const int firstWin = getFirstWinAttempt(levelId);
    return firstWin != 0 ? firstWin : getLevelAttempt(levelId) + attemptOffset;
}

int FirstTryWinManager::getStarsByWinAttempt(int winAttempt) {
    switch (winAttempt) {
    case 0: return 0;
    case 1: return 3;
    case 2: return 2;
    default: return 1;
    }
}

int FirstTryWinManager::getRewardMultiplierByStars(int stars) const {
    const rt::Value multipliers = firstTryWinConfig()->rewardMultiplier;
    const int multiplier = multipliers[std::to_string(stars)].toInt();
    return multiplier != 0 ? multiplier : multipliers["default"].toInt();
}

int FirstTryWinManager::getRewardMultiplier(int levelId) const {
    return getRewardMultiplierByStars(getStarsByWinAttempt(getLevelAttempt(levelId)));
}

std::vector<RewardDef> FirstTryWinManager::getExtraRewards(int multiplier) const {
    const auto config = firstTryWinConfig();
    if (!config->useExtraRewards) return {};
    std::vector<RewardDef> rewards;
    for (const rt::Value& written : config->extraRewards) {
        rewards.push_back(parseGSReward(written));
        rewards.back().amount *= multiplier;
    }
    return rewards;
}

bool FirstTryWinManager::paysExtraRewards(const LevelDef& level, bool isEoC) const {
    if (isEoC) return isOfTheParty(level);
    const int id = level.numericId;
    return enabledOnLevel(id) && isValidFlow(level) && getFirstWinAttempt(id) == getLevelAttempt(id);
}

void FirstTryWinManager::claimExtraRewards(const LevelDef& level, bool isEoC) {
    if (!paysExtraRewards(level, isEoC)) return;
    const int stars = getStarsByWinAttempt(getLevelAttemptFinalValue(level.numericId));
    std::vector<RewardDef> rewards = getExtraRewards(getRewardMultiplierByStars(stars));
    if (firstTryWinConfig()->currencyEnabled) {
        rewards.push_back(rewardNamed("stars", stars));
        Singleton::user().lastLevelEarnedStars = stars;
    }
    if (rewards.empty()) return;
    RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    UnseenPrizes::addToTheWin(system.claimRewards(system.validateRewardFromRewards(rewards), "firstTryWin"));
}

int FirstTryWinManager::getStarsCurrency() const {
    return Singleton::user().getCurrencyBalance("stars");
}

rt::Value FirstTryWinManager::getRewardsConfig() const {
    return BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG);
}

std::optional<int> winMultiplier(const LevelDef& level) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    const int id = level.numericId;
    if (!firstTry.enabledOnLevel(id) || !firstTry.isValidFlow(level)) return std::nullopt;
    return firstTry.getRewardMultiplierByStars(
        firstTry.getStarsByWinAttempt(firstTry.getLevelAttemptFinalValue(id)));
}

}  // namespace game
