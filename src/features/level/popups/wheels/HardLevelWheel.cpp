#include "features/level/popups/wheels/HardLevelWheel.h"

#include "features/events/EventGoalDef.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "ui/PrizeWheel.h"

namespace game {
namespace {

using UserData::F_MISC;

constexpr std::string_view FALLBACK_TABLE = "goal_in_one_hard1", OWED_SPIN = "owedSpin";
const SavedMembers FREE_SPIN{"features.Misc", {{OWED_SPIN, Take::ThisDevice}}};

// Leaves out the rows for which the wheel has no slice.
LootTable tableFor(std::string_view key) {
    const auto loot = LootConfigVO::get();
    if (!loot->definitions.contains(key)) {
        Singleton::crashUploader().uploadErrorCustomText(
            std::string(key) + "does not exist in LootConfig, defaulting to goal_in_one_hard1");
        key = FALLBACK_TABLE;
    }
    LootTable table = loot->definitions.get(key);
    table.id = key;
    while (table.keys.size() > PrizeWheel::SLICES) table.removeRow(std::string(table.keys.back()));
    return table;
}

}  // namespace

HardLevelWheel::HardLevelWheel(std::string_view lootKey) : _loot(tableFor(lootKey)) {}

RewardDef HardLevelWheel::prizeOf(std::string_view row) const {
    const RewardDef written = withoutLockedUnlimitedBooster(_loot.loot.get(row));
    const auto valid =
        Singleton::rewardGeneralSystem().validateRewardFromRewardDef(written, Rewarder::SRC_HARD_LEVEL);
    return valid ? *valid : consolationPrize();
}

HardLevelWheel::Result HardLevelWheel::spin() const {
    Singleton::gs().saveSoon();
    Singleton::user().setFeatureData(F_MISC, OWED_SPIN, nullptr);
    const std::string row = _loot.rollKey();
    if (row.empty()) return {};
    Rewards granted = Singleton::rewardGeneralSystem().claimRewards({prizeOf(row)}, Rewarder::SRC_HARD_LEVEL);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    UnseenPrizes::add({std::string(CLAIM), "hardlevel_postgame_title", "", granted});
    return {std::size_t(std::ranges::find(_loot.keys, row) - _loot.keys.begin()), granted};
}

// ---- the free spin ----

bool HardLevelWheel::isToBeWon(int level) {
    const User& user = Singleton::user();
    const std::optional<HardLevelDataVO> hard = HardLevelConfigVO::entryOf(level);
    return hard && hard->treatment != HardLevelDataVO::NONE &&
           BootstrapConfig::getFeaturesConfig()->hard_level_spinner_enabled &&
           user.getLevelValue("statsFails", level) == 0 && user.getLevelValue("statsAttempts", level) == 0;
}

void HardLevelWheel::owe(int wonLevel) {
    if (BootstrapConfig::getFeaturesConfig()->hard_level_spinner_enabled &&
        HardLevelConfigVO::isFirstHardTry(wonLevel))
        Singleton::user().setFeatureData(F_MISC, OWED_SPIN, HardLevelConfigVO::entryOf(wonLevel)->loot);
}

std::optional<std::string> HardLevelWheel::owedLoot() {
    const rt::Value loot = Singleton::user().getFeatureData(F_MISC, OWED_SPIN);
    return loot.isText() ? std::optional(loot.toString()) : std::nullopt;
}

void HardLevelWheel::settle() {
    if (const auto loot = owedLoot()) HardLevelWheel(*loot).spin();
}

}  // namespace game
