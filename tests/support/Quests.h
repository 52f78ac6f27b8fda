// The daily wheel and the daily quests, for tests that need them.
#pragma once
#include "features/quests/DailyBonusManager.h"
#include "features/quests/GenericQuestManager.h"

namespace test {

// For players of any level. `toHub` gives a player who has had today's spin.
inline void makeTheWheelDue() {
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    config.store("FeaturesConfig", rt::Value(config.stored("FeaturesConfig")).set("dailyBonusMinLevel", 0));
    game::Singleton::dailyBonusManager().resetDailyBonus();
}

// As when the panel of the quests is first opened: the easy one is complete and unclaimed.
inline game::QuestLog& startTheFirstQuests() {
    game::QuestLog& log = game::Singleton::questManager().questLog();
    log.fillActiveQuests();
    log.startQuestTimer();
    log.updateQuestPerDay();
    return log;
}

}  // namespace test
