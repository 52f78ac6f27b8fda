#pragma once
#include "services/bus/NotificationType.h"

namespace game {
struct BoostersChange;
struct PregameBoosterWish;
struct UnlimitedBoosterNews;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<> BOOSTER{"booster"};
constexpr rt::Message<> BOOSTER_START{"booster_start"};
constexpr rt::Message<> BOOSTER_ANIMATION_START{"booster_animation_start"};
constexpr rt::Message<> CANCEL_BOOSTER{"cancel_booster"};
constexpr rt::Message<std::string> BOOSTER_USED{"booster_used"};  // the booster's type
constexpr rt::Message<std::string> BOOSTER_CANCELLED{"booster_cancelled"};
constexpr rt::Message<PregameBoosterWish> BUY_PREGAME_BOOSTER{"buyPregameBooster"};
constexpr rt::Message<> BOOSTER_NO_SHADOW{"boosterNoShadow"};
constexpr rt::Message<> BOOSTER_ENABLE_SHADOW{"boosterEnableShadow"};
constexpr rt::Message<BoostersChange> BOOSTERS_CHANGE{"boostersChange"};
constexpr rt::Message<rt::Value> BOOSTER_PARTICLES{"boosterParticles"};
constexpr rt::Message<> COMPLETE_BOOSTERS{"completeBoosters"};
constexpr rt::Message<UnlimitedBoosterNews> UPDATE_UNLIMITED_INVENTORY_TIME{"updateUnlimitedInventoryTime"};
constexpr rt::Message<UnlimitedBoosterNews> UPDATE_UNLIMITED_PRE_LEVEL_TIME{"updateUnlimitedPreLevelTime"};
constexpr rt::Message<UnlimitedBoosterNews> REMOVE_UNLIMITED_INVENTORY_UI{"removeUnlimitedInventoryUI"};
constexpr rt::Message<UnlimitedBoosterNews> REMOVE_UNLIMITED_PRE_LEVEL_UI{"removeUnlimitedPreLevelUI"};
constexpr rt::Message<> UPDATE_UNLIMITED_DELTA{"updateUnlimitedDelta"};
constexpr rt::Message<UnlimitedBoosterNews> TOGGLE_UNLIMITED_PRE_LEVEL_BOOSTER{
    "toggleUnlimitedPreLevelBooster"};
constexpr rt::Message<rt::Value> INCREMENT_BOOSTER{"incrementBooster"};
constexpr rt::Message<> BOOSTER_SELECTED{"boosterSelected"};
constexpr rt::Message<> BOOSTER_UNSELECTED{"boosterUnselected"};
constexpr rt::Message<> CURRENT_BOOSTER_CHANGE{"current_booster_change"};

}  // namespace game::NotificationType
