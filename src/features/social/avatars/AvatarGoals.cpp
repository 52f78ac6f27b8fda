#include "features/social/avatars/AvatarGoals.h"

#include "features/social/avatars/AvatarsConfigVO.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

#include <algorithm>

namespace game {
namespace {

using namespace UserData;
using Text = std::string_view;

struct Counter {
    Text goal, alsoCounts, key;
};

constexpr Counter COUNTERS[] = {
    {"OF Level Beat", "order_fulfillment", DM_AVATAR_OF_LEVEL_BEAT},
    {"Vessa Level Beat", "vessa", DM_AVATAR_VESSA_LEVEL_BEAT},
    {"Quillon Level Beat", "quillon", DM_AVATAR_QUILLON_LEVEL_BEAT},
    {"Path Level Beat", "path", DM_AVATAR_PATH_LEVEL_BEAT},
    {"KRZD Level Beat", "krzd", DM_AVATAR_KRZD_LEVEL_BEAT},
    {"Capsule Level Beat", "clear_tiles", DM_AVATAR_CAPSULE_LEVEL_BEAT},
    {"Tebbin Level Beat", "bossTebbin", DM_AVATAR_TEBBIN_LEVEL_BEAT},
    {"Reaper Level Beat", "bossReaper", DM_AVATAR_REAPER_LEVEL_BEAT},
    {"Vossberg Level Beat", "bossVossberg", DM_AVATAR_VOSSBERG_LEVEL_BEAT},
    {"Ostrich Level Beat", "bossOstrich", DM_AVATAR_OSTRICH_LEVEL_BEAT},
    {"Zivuzodedu", {}, DM_ZIVUZODEDU_PURCHASE},
    {"Zerured Uzizivev", {}, "captainTidalPurchase"},
    {"Keep Playing", {}, DM_KEEP_PLAYING_PURCHASE},
    {"Lives", {}, DM_LIVES_PURCHASE},
    {"Coins", {}, "coins"},
    {"Uranium", {}, "uranium"},
};

bool hasCounted(Text record, Text goal, int required) {
    const rt::Value counts = Singleton::user().getFeatureData(F_AVATARS, record);
    return counts.isObject() && counts[AvatarGoals::goalKeyOf(goal)].toInt() >= required;
}

bool hasStars(int required) {
    const User& user = Singleton::user();
    int stars = 0;
    for (int level = user.getFeatureData(F_AVATARS, DM_FIRST_LEVEL).toInt();
         level < user.unlockedLevelId() && stars < required; ++level)
        stars += user.getLevelStars(level);
    return stars >= required;
}

}  // namespace

Text AvatarGoals::goalKeyOf(Text name) {
    const auto found = std::ranges::find_if(COUNTERS, [name](const Counter& counter) {
        return !name.empty() && (counter.goal == name || counter.alsoCounts == name);
    });
    return found == std::end(COUNTERS) ? Text() : found->key;
}

bool AvatarGoals::goalAchieved(const AvatarDef& avatar) {
    const int required = rt::Value(avatar.requiredGoalAmount).toInt();
    const Text goal = avatar.goalType;
    if (goal == LEVEL_REACH) return Singleton::user().unlockedLevelId() >= required;
    if (goal == STAR_REACH) return hasStars(required);
    if (goal == PURCHASE) return hasCounted(DM_PURCHASED, avatar.data, required);
    if (goal == SPEND) return hasCounted(DM_SPEND, avatar.data, required);
    return goal.ends_with("Level Beat") && hasCounted(DM_LEVEL_PROGRESS, goal, required);
}

}  // namespace game
