#include "features/store/PiggyBankManager.h"

#include "board/definitions/LevelDef.h"
#include "board/session/GameController.h"
#include "features/promotions/CriteriaManager.h"
#include "features/store/StoreManager.h"
#include "services/assets/DLCManager.h"
#include "services/assets/FileDownloader.h"
#include "services/bus/SocialNotifications.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/player/WinMultiplier.h"
#include "services/worlds/HardLevelConfigVO.h"

namespace game {
namespace {

using rt::Value;
using namespace UserData;

constexpr std::string_view ATLAS = "vessaSavingsV2";

const SavedMembers SAVINGS{"features.VessasSavings",
                           {{"amount", Take::Further}, {"animationStart", Take::Further}}};
const SavedMembers JAR{"features.vessa_coins",
                       {{"lastAmount", Take::Further}, {"levelsScore", Take::Further}}};

User& user() {
    return Singleton::user();
}

std::string jar() {
    return GenericPiggyBankConfig::get()->currencyType;
}

// For each level: {lastScore: its stars at the last payment, credit: the coins of that payment,
// pendingToReward: the coins that must still fly into the badge}
Value levelsScore() {
    return user().getFeatureData(jar(), DM_LEVELS_SCORE);
}

}  // namespace

Config<GenericPiggyBankConfig> GenericPiggyBankConfig::get() {
    return BootstrapConfig::getConfig<GenericPiggyBankConfig>("PiggyBankConfig");
}

const rt::FieldList& GenericPiggyBankConfig::fields() {
    using VO = GenericPiggyBankConfig;
    static const rt::FieldList list{{"currencyType", &VO::currencyType},
                                    {"maxAmount", &VO::maxAmount},
                                    {"shakeEffectWhenFullEverySeconds", &VO::shakeEffectWhenFullEverySeconds},
                                    {"maxCoinsAnimationEffect", &VO::maxCoinsAnimationEffect},
                                    {"purchasePercentage", &VO::purchasePercentage},
                                    {"scorePerStar", &VO::scorePerStar}};
    return list;
}

PiggyBankManager& Singleton::piggyBankManager() {
    return service<PiggyBankManager>();
}

bool PiggyBankManager::enabled() const {
    return Singleton::criteriaManager()
               .isValidCriteria(CriteriaTypes::FEATURES, CriteriaTypes::VESSAS_SAVINGS)
               .toBool() &&
           Singleton::dlcManager().isAtlasDownloaded(ATLAS);
}

bool PiggyBankManager::vessaDLCAvailable() const {
    const DLCManager& files = Singleton::dlcManager();
    return files.isAtlasDownloaded(ATLAS) && files.isFileDownloaded("spritesheets/rig_savings_jar.xml") &&
           FileDownloader::obtainFile("animations/vessas_savings_badge.zobj").exists();
}

int PiggyBankManager::currentScore() const {
    return user().getCurrencyBalance(jar());
}

bool PiggyBankManager::canPurchase() const {
    return currentScore() >= totalScore() * GenericPiggyBankConfig::get()->purchasePercentage;
}

// ---- paying in ----

int PiggyBankManager::starsOf(const LevelDef& level) const {
    if (user().isUserAtEOC() && !level.source.empty()) return Singleton::gameController().board().getStars();
    if (const auto multiplier = winMultiplier(level)) return *multiplier;
    const int id = level.numericId;
    return user().getLevelStars(id) - levelsScore()[std::to_string(id)]["lastScore"].toInt();
}

int PiggyBankManager::getScoreByLevel(const LevelDef& level) const {
    const std::vector<int> scorePerStar = GenericPiggyBankConfig::get()->scorePerStar;
    const std::optional<HardLevelDataVO> hard = HardLevelConfigVO::entryOf(level.numericId);
    const std::size_t tier = hard ? hard->treatment : HardLevelDataVO::NONE;
    return tier < scorePerStar.size() ? scorePerStar[tier] * std::max(starsOf(level), 0) : 0;
}

int PiggyBankManager::roomFor(const LevelDef& level) const {
    return std::min(getScoreByLevel(level), room());
}

int PiggyBankManager::paidInBy(const LevelDef& level) const {
    return levelsScore()[std::to_string(level.numericId)]["credit"].toInt();
}

void PiggyBankManager::onLevelWin(const LevelDef& level) {
    const int score = getScoreByLevel(level), credit = roomFor(level);
    if (score <= 0) return;
    const int mostThatFlies = GenericPiggyBankConfig::get()->maxCoinsAnimationEffect;
    const Value entry = Value::object(
        {{"lastScore", user().getLevelStars(level.numericId)},
         {"credit", credit},
         {"pendingToReward", std::min(score, std::max(mostThatFlies - getPendingRewardsAmount(), 0))}});
    user().setFeatureData(jar(), DM_LEVELS_SCORE, levelsScore().set(std::to_string(level.numericId), entry));

    setLastAmount(currentScore() + std::max(credit - mostThatFlies, 0));
    user().addCurrency(credit, jar(), User::Source::Earned);
}

// Pays for stars that the bonus after the win has added. Nothing is added for events' levels, or if the pay
// depends on the number of tries instead of the stars.
void PiggyBankManager::onWinGrown(const LevelDef& level) {
    if (level.source.empty() && !winMultiplier(level)) onLevelWin(level);
}

bool PiggyBankManager::hasPaidFor(const LevelDef& level) const {
    return levelsScore().has(std::to_string(level.numericId));
}

bool PiggyBankManager::canBeRewarded(RewardDef& reward) const {
    if (reward.type != StoreManager::VESSA_COINS) return true;
    reward.amount = std::min<double>(reward.amount, room());
    return reward.amount > 0;
}

// ---- the badge ----

int PiggyBankManager::lastScore() const {
    return user().getFeatureData(jar(), DM_LAST_AMOUNT).toInt();
}

void PiggyBankManager::setLastAmount(int amount) {
    user().setFeatureData(jar(), DM_LAST_AMOUNT, amount);
}

int PiggyBankManager::getPendingRewardsAmount() const {
    const Value levels = levelsScore();
    int pending = 0;
    for (const auto& [level, entry] : levels.members()) pending += entry["pendingToReward"].toInt();
    return pending;
}

void PiggyBankManager::clearPendingRewardsAmount() {
    const Value levels = levelsScore();
    Value cleared = Value::object();
    for (const auto& [level, entry] : levels.members())
        cleared.set(level, Value(entry).set("pendingToReward", 0));
    user().setFeatureData(jar(), DM_LEVELS_SCORE, cleared);
    setLastScore();
    setAnimationStart(false);
}

bool PiggyBankManager::animationStart() const {
    return user().getFeatureData(F_VESSAS_SAVINGS, DM_ANIMATION_START).toBool();
}

void PiggyBankManager::setAnimationStart(bool started) {
    user().setFeatureData(F_VESSAS_SAVINGS, DM_ANIMATION_START, started);
}

void PiggyBankManager::reset() {
    setLastAmount(0);
    bus().send(NotificationType::UPDATED_VESSA_BADGE);
}

}  // namespace game
