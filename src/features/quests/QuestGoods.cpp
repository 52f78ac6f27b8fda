// What the shop sells for quests (more time, a boost) and for the login calendar (a missed day).
#include "features/events/EventManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/store/StoreGoods.h"
#include "features/store/StoreManager.h"
#include "runtime/clock/TimeSource.h"

namespace game {
namespace {

using Item = AbstractStoreObject;

void boostQuest(const Item& item) {
    const rt::Milliseconds end = rt::now() + item.amount;
    if (Singleton::eventManager().getActiveEventById(item.name)) {
        UserEventProgressVO::edit(item.name, [&](UserEventProgressVO& progress) {
            progress.questBoostEndTime = double(end);
            progress.questDuration = item.amount;
        });
    }
    Singleton::questManager().getBoostableQuest(item.name)->setBoostEndTime(end);
}

bool hasAQuestToBoost(const Item& item) {
    return Singleton::questManager().getBoostableQuest(item.name) != nullptr;
}

const StoreGoods::Entry FOR_SALE[] = {
    {StoreManager::DAILY_QUEST_EXTEND_EXPIRED,
     {[](const Item&) { Singleton::dailyLoginManager().claimReward(); }}},
    {StoreManager::QUEST_BOOST, {boostQuest, hasAQuestToBoost}},
    {StoreManager::QUEST_EXTENSION,
     {[](const Item&) { Singleton::questManager().questLog().extendExpiration(); }}},
};

}  // namespace
}  // namespace game
