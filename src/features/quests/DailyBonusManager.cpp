#include "features/quests/DailyBonusManager.h"

#include "features/quests/DailyLoginManager.h"
#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/SavedMembers.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/UnlimitedBoosterConfigVO.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {
namespace {

const DeviceMoments LATELY{DailyBonusManager::KEY, {{"dailyBonusLastReward", When::Done}}};

bool isJackpot(const RewardDef& row) {
    return row.type == Rewarder::REWARD_LOOT_TABLE;
}

bool mayHaveUnlimitedBoosters(int unlockedLevel) {
    const auto config = UnlimitedBoosterConfigVO::get();
    return config->unlimited_boosters.active && unlockedLevel >= config->unlimited_boosters.level_gate;
}

RewardDef plainBoosterFor(const RewardDef& unlimited) {
    const auto config = UnlimitedBoosterConfigVO::get();
    for (const auto& [key, booster] : config->unlimited_boosters.type) {
        if (booster.name != unlimited.name) continue;
        RewardDef plain = rewardNamed(booster.replaceReward.reward_type, booster.replaceReward.quantity);
        plain.replacement = booster.replaceReward.replacement;
        return plain;
    }
    return {};
}

}  // namespace

DailyBonusManager& Singleton::dailyBonusManager() {
    return service<DailyBonusManager>();
}

const rt::FieldList& DailyBonusRecord::fields() {
    static const rt::FieldList list{{"dailyBonusRewardKey", &DailyBonusRecord::dailyBonusRewardKey},
                                    {"dailyBonusJackpotKey", &DailyBonusRecord::dailyBonusJackpotKey},
                                    {"dailyBonusLastReward", &DailyBonusRecord::dailyBonusLastReward}};
    return list;
}

void DailyBonusManager::build() {
    AbstractPersistableObject::build();
    const auto features = BootstrapConfig::getFeaturesConfig();
    _normalLoot = features->dailyBonusNormalLoot;
    _jackpotLoot = features->dailyBonusJackpotLoot;
    on(bus(), NotificationType::MAP_READY, [this] { tryRefresh(); });
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] {  // ClockMender may have changed the record
        _data = rt::readRecord<DailyBonusRecord>(Singleton::gs().recover(KEY));
    });
}

// ---- whether a spin is due ----

bool DailyBonusManager::isDue() const {
    return !Singleton::dailyLoginManager().enabled() && isBonusReady(Singleton::user().unlockedLevelId());
}

bool DailyBonusManager::isBonusReady(int unlockedLevel) const {
    return unlockedLevel >= BootstrapConfig::getFeaturesConfig()->dailyBonusMinLevel && canShowDailyBonus() &&
           getTimeToNextBonus() == 0;
}

bool DailyBonusManager::canShowDailyBonus() const {
    return BootstrapConfig::getFeaturesConfig()->dailyBonusEnabled && hasItsTables() &&
           Singleton::serverTimeManager().timestamp().value_or(0) >= 0;
}

double DailyBonusManager::getTimeToNextBonus() const {
    const double last = std::max(_data.dailyBonusLastReward, Singleton::user().dailyBonusLastReward());
    const double left = last + BootstrapConfig::getFeaturesConfig()->dailyBonusResetTime - rt::now();
    return left < 0 ? 0 : left;  // NaN if dailyBonusResetTime is not set: then no spin is ever due
}

bool DailyBonusManager::hasItsTables() const {
    const auto loot = LootConfigVO::get();
    const LootTable *normal = loot->definitions.find(_normalLoot),
                    *jackpot = loot->definitions.find(_jackpotLoot);
    return normal && normal->keys.size() >= SLOTS && jackpot && !jackpot->keys.empty();
}

// ---- rolling ----

void DailyBonusManager::tryRefresh() {
    Singleton::serverTimeManager().pollServerTime();
    if (BootstrapConfig::getFeaturesConfig()->dailyBonusEnabled) roll();
}

void DailyBonusManager::roll() {
    syncState();
    if (!hasItsTables()) return startOver(_data.dailyBonusLastReward);

    const auto loot = LootConfigVO::get();
    const auto rollIfDead = [&](std::string& key, const std::string& tableName) {
        const LootTable& table = *loot->definitions.find(tableName);
        if (table.loot.contains(key)) return;
        key = table.rollKey();
        store();
        copyToPlayer();
    };
    rollIfDead(_data.dailyBonusRewardKey, _normalLoot);
    rollIfDead(_data.dailyBonusJackpotKey, _jackpotLoot);
    arrange(*loot->definitions.find(_normalLoot));
}

// Chooses the eight rows on the wheel. Keeps the old ones if they include both the prize and the jackpot.
void DailyBonusManager::arrange(const LootTable& normal) {
    const auto jackpot =
        std::ranges::find_if(normal.keys, [&](auto& row) { return isJackpot(normal.loot.get(row)); });
    const auto mustShow = [&](const std::string& row) {
        return row == _data.dailyBonusRewardKey || (jackpot != normal.keys.end() && row == *jackpot);
    };
    const auto isKnown = [&](const std::string& row) { return normal.loot.contains(row); };
    if (_face.empty() || !std::ranges::all_of(_face, isKnown))
        _face.assign(normal.keys.begin(), normal.keys.begin() + SLOTS);
    if (std::ranges::count_if(_face, mustShow) == std::ranges::count_if(normal.keys, mustShow)) return;

    _face = normal.keys;
    rt::runtime().random().shuffle(_face);
    std::ranges::stable_partition(_face, mustShow);
    _face.resize(SLOTS);
    rt::runtime().random().shuffle(_face);
}

// ---- the prize ----

std::optional<RewardDef> DailyBonusManager::getBonus(int unlockedLevel) const {
    return rewardOf(_data.dailyBonusRewardKey, unlockedLevel);
}

std::optional<RewardDef> DailyBonusManager::rewardOf(std::string_view row, int unlockedLevel) const {
    const auto tableNamed = [&](const std::string& name) {
        const LootTable table = LootConfigVO::get()->definitions.get(name);
        return mayHaveUnlimitedBoosters(unlockedLevel) ? table : replaceKeys(table);
    };
    const LootTable normal = tableNamed(_normalLoot), jackpot = tableNamed(_jackpotLoot);
    const RewardDef* reward = normal.loot.find(row);
    if (reward && isJackpot(*reward)) reward = jackpot.loot.find(_data.dailyBonusJackpotKey);
    return reward ? std::optional(*reward) : std::nullopt;
}

RewardDef DailyBonusManager::prizeOf(std::string_view row, int unlockedLevel) const {
    const RewardDef written = rewardOf(row, unlockedLevel).value_or(RewardDef());
    if (written.empty()) return consolationPrize();
    const auto valid =
        Singleton::rewardGeneralSystem().validateRewardFromRewardDef(written, Rewarder::SRC_DAILYBONUS);
    return valid ? *valid : consolationPrize();
}

LootTable DailyBonusManager::replaceKeys(LootTable table) const {
    for (auto& [row, reward] : table.loot)
        if (reward.type == Rewarder::REWARD_UNLIMITED_BOOSTER) reward = plainBoosterFor(reward);
    return table;
}

std::optional<Rewards> DailyBonusManager::claimBonus(int unlockedLevel) {
    if (!getBonus(unlockedLevel)) return std::nullopt;
    const RewardDef prize = prizeOf(_data.dailyBonusRewardKey, unlockedLevel);
    Singleton::gs().saveSoon();  // the time and the prize reach the disk together
    advanceProgress();
    Rewards granted = Singleton::rewardGeneralSystem().claimRewards({prize}, Rewarder::SRC_DAILYBONUS);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    return granted;
}

// ---- the record on the device, and its copy in the player's state ----

void DailyBonusManager::advanceProgress() {
    startOver(rt::now());
}

void DailyBonusManager::resetDailyBonus() {
    startOver(0);
    roll();
}

void DailyBonusManager::startOver(double lastReward) {
    _data = {.dailyBonusLastReward = lastReward};
    _face.clear();
    store();
    copyToPlayer();
}

void DailyBonusManager::syncState() {
    const User& user = Singleton::user();
    if (user.dailyBonusLastReward() <= _data.dailyBonusLastReward) return copyToPlayer();
    _data = {user.dailyBonusRewardKey(), user.dailyBonusJackpotKey(), user.dailyBonusLastReward()};
    store();
}

void DailyBonusManager::copyToPlayer() {
    User& user = Singleton::user();
    const auto& [rewardKey, jackpotKey, lastReward] = _data;
    if (user.dailyBonusRewardKey() != rewardKey) user.setDailyBonusRewardKey(rewardKey);
    if (user.dailyBonusJackpotKey() != jackpotKey) user.setDailyBonusJackpotKey(jackpotKey);
    if (user.dailyBonusLastReward() != lastReward) user.setDailyBonusLastReward(lastReward);
}

}  // namespace game
