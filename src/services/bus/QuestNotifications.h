// Quests, daily login and daily wheel.
#pragma once
#include "services/bus/NotificationType.h"

namespace game {

// A player's action that quests may count, such as {"Heist", "plays"}. The words are in RequirementType.h.
struct QuestStep {
    std::string_view quest, step;
};

}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<> QUEST_CLAIMED{"questClaimed"};
constexpr rt::Message<> QUEST_CLAIMED_TRIGGER{"questClaimedTrigger"};
constexpr rt::Message<> QUESTS_UPDATED{"questsUpdated"};
constexpr rt::Message<QuestStep> QUEST_STEP{"questStep"};
constexpr rt::Message<rt::Value> QUEST_RESTART{"questRestart"};
constexpr rt::Message<> REFRESH_QUESTS{"refreshQuests"};
constexpr rt::Message<> SHOW_QUESTS{"showQuests"};
constexpr rt::Message<> QUEST_FTUE_COMPLETED{"questFTUECompleted"};
constexpr rt::Message<> GENERIC_QUEST_MANAGER_CREATED{"genericQuestManagerCreated"};
constexpr rt::Message<> DAILY_LOGIN_CLAIMED{"dailyLoginClaimed"};
constexpr rt::Message<> DAILY_LOGIN_CLAIM_EXPIRATION{"dailyLoginClaimExpiration"};
constexpr rt::Message<> DAILY_LOGIN_SKIP_EXPIRATION{"dailyLoginSkipExpiration"};
constexpr rt::Message<> SHOW_DAILY_LOGIN_POPUP{"showDailyLoginPopup"};
constexpr rt::Message<> SHOW_DAILY_BONUS_POPUP{"showDailyBonusPopup"};
constexpr rt::Message<> DAILY_WHEEL_CLAIMED{"dailyWheelClaimed"};
constexpr rt::Message<> TIME_CHEATED{"timeCheated"};  // the clocks of the device and the backend differ

}  // namespace game::NotificationType
