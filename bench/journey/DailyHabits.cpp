// The traveller spins the wheel when it opens, and looks at the quests when one of them has a prize or none
// is active.
#include "Traveller.h"
#include "features/quests/GenericQuestManager.h"

namespace journey {
namespace {

bool visitTheQuests(Traveller& player) {
    const game::GenericQuestManager& quests = game::Singleton::questManager();
    return (quests.getActiveQuests().empty() || quests.hasUnclaimedQuest()) && player.visit("QuestBadge");
}

const Habit HABITS[] = {
    {"DailyWheelPopup",
     [](Traveller& player) {
         return player.pressIfReachable("button_close") || player.pressIfReachable("spinButton");
     }},
    {Urge::Visit, visitTheQuests},
    {"BottomHUDPopup",
     [](Traveller& player) { return player.pressIfReachable("claimBtn") || player.dismiss(); }},
};

}  // namespace
}  // namespace journey
