// What the player's profile asks of the quests.
#include "features/quests/GenericQuestManager.h"
#include "services/Singleton.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/User.h"

namespace game {

void User::updateQuests() {
    if (const rt::Value log = Singleton::questManager().questLog(); log.isObject()) set(QUESTS, log);
    Singleton::notificationDispatcher().send(NotificationType::QUESTS_UPDATED, {});
}

}  // namespace game
