// The daily wheel and the daily quests, for tests that need them.
#pragma once
#include "features/quests/DailyBonusManager.h"
#include "features/quests/GenericQuestManager.h"

namespace test {

// Lets a player of any level spin the wheel now. Call it after `toHub`, which uses up today's spin.
inline void makeTheWheelDue() {
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    config.store("FeaturesConfig", rt::Value(config.stored("FeaturesConfig")).set("dailyBonusMinLevel", 0));
    game::Singleton::dailyBonusManager().resetDailyBonus();
}

// Starts the first daily quests, as the quests' panel does when it first opens. The easy one is complete at
// once, as a welcome gift. Its prize is not claimed yet.
inline game::QuestLog& startTheFirstQuests() {
    game::QuestLog& log = game::Singleton::questManager().questLog();
    log.fillActiveQuests();
    log.startQuestTimer();
    log.updateQuestPerDay();
    return log;
}

}  // namespace test
