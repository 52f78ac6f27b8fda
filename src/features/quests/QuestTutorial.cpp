// When to introduce the quests.
#include "features/quests/GenericQuestManager.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/player/User.h"

namespace game {
namespace {

bool questsAreNew(const TutorialDef& tutorial) {
    const User& user = Singleton::user();
    return !user.questFTUEShown() && user.unlockedLevelId() <= tutorial.numericId;
}

void noteSkipped() {
    Singleton::user().setQuestFTUEShown(true);
}

const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_QUEST,
                                    {.isWanted = questsAreNew, .noteSkipped = noteSkipped}};

}  // namespace

bool TutorialNeighbours::hasCompleteQuest() {
    return Singleton::questManager().hasUnclaimedQuest();
}

}  // namespace game
