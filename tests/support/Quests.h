// The day's things, for tests of those who look at them.
#pragma once
#include "features/quests/DailyBonusManager.h"
#include "features/quests/GenericQuestManager.h"

namespace test {

// At any level. `toHub` gives a player who has had today's spin.
inline void makeTheWheelDue() {
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    config.store("FeaturesConfig", rt::Value(config.stored("FeaturesConfig")).set("dailyBonusMinLevel", 0));
    game::Singleton::dailyBonusManager().resetDailyBonus();
}

// As when their panel is first opened: the easy one is complete and unclaimed.
inline game::QuestLog& startTheFirstQuests() {
    game::QuestLog& log = game::Singleton::questManager().questLog();
    log.fillActiveQuests();
    log.startQuestTimer();
    log.updateQuestPerDay();
    return log;
}

}  // namespace test
