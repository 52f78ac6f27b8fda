// Boosters.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> BOOSTER{"booster"};
constexpr rt::Message<rt::Value> BOOSTER_START{"booster_start"};
constexpr rt::Message<rt::Value> BOOSTER_ANIMATION_START{"booster_animation_start"};
constexpr rt::Message<rt::Value> CANCEL_BOOSTER{"cancel_booster"};
constexpr rt::Message<std::string> BOOSTER_USED{"booster_used"};  // the booster's type
constexpr rt::Message<rt::Value> BOOSTER_CANCELLED{"booster_cancelled"};
constexpr rt::Message<rt::Value> BUY_PREGAME_BOOSTER{"buyPregameBooster"};
constexpr rt::Message<rt::Value> BOOSTER_NO_SHADOW{"boosterNoShadow"};
constexpr rt::Message<rt::Value> BOOSTER_ENABLE_SHADOW{"boosterEnableShadow"};
constexpr rt::Message<rt::Value> BOOSTERS_CHANGE{"boostersChange"};
constexpr rt::Message<rt::Value> BOOSTER_PARTICLES{"boosterParticles"};
constexpr rt::Message<rt::Value> COMPLETE_BOOSTERS{"completeBoosters"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_INVENTORY_TIME{"updateUnlimitedInventoryTime"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_PRE_LEVEL_TIME{"updateUnlimitedPreLevelTime"};
constexpr rt::Message<rt::Value> REMOVE_UNLIMITED_INVENTORY_UI{"removeUnlimitedInventoryUI"};
constexpr rt::Message<rt::Value> REMOVE_UNLIMITED_PRE_LEVEL_UI{"removeUnlimitedPreLevelUI"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_DELTA{"updateUnlimitedDelta"};
constexpr rt::Message<rt::Value> TOGGLE_UNLIMITED_PRE_LEVEL_BOOSTER{"toggleUnlimitedPreLevelBooster"};
constexpr rt::Message<rt::Value> INCREMENT_BOOSTER{"incrementBooster"};
constexpr rt::Message<rt::Value> BOOSTER_SELECTED{"boosterSelected"};
constexpr rt::Message<rt::Value> BOOSTER_UNSELECTED{"boosterUnselected"};
constexpr rt::Message<rt::Value> CURRENT_BOOSTER_CHANGE{"current_booster_change"};

}  // namespace game::NotificationType
