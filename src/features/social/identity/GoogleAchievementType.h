#pragma once
#include <string_view>

// The ids under which the phone's game platform knows our achievements.
namespace game::GoogleAchievementType {

constexpr std::string_view WORLD_1 = "hollowmere-world-1", WORLD_2 = "hollowmere-world-2";
constexpr std::string_view WORLD_3 = "hollowmere-world-3", WORLD_4 = "hollowmere-world-4";
constexpr std::string_view WORLD_5 = "hollowmere-world-5";
constexpr std::string_view MASTER_1 = "hollowmere-stars-1", MASTER_2 = "hollowmere-stars-2";
constexpr std::string_view MASTER_3 = "hollowmere-stars-3", MASTER_4 = "hollowmere-stars-4";
constexpr std::string_view MASTER_5 = "hollowmere-stars-5", MASTER_ALL = "hollowmere-stars-*";

constexpr std::string_view EPISODES[] = {WORLD_1, WORLD_2, WORLD_3, WORLD_4, WORLD_5};

// Empty if the episode has no achievement.
constexpr std::string_view getEpisodeByID(int episode) {
    return episode >= 1 && episode <= int(std::size(EPISODES)) ? EPISODES[episode - 1] : std::string_view();
}
constexpr std::string_view getMasteryByID(int /*episode*/) {  // the MASTER achievements are not used yet
    return {};
}

}  // namespace game::GoogleAchievementType
