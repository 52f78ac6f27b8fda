// When the collections are introduced. The box that this gives is given once.
#include "features/collections/CollectionsConfigVO.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/player/User.h"

namespace game {
namespace {

bool collectionsAreNew(const TutorialDef&) {
    const User& user = Singleton::user();
    return !user.getOneTimeSeen(TutorialManager::FTUE_COLLECTIONS) &&
           user.getBoxPurchases(CollectionsConfigVO::get()->tutorialBox) == 0;
}

void noteSkipped() {
    Singleton::user().setOneTimeSeen(TutorialManager::FTUE_COLLECTIONS);
}

const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_COLLECTIONS,
                                    {.isWanted = collectionsAreNew, .noteSkipped = noteSkipped}};

}  // namespace
}  // namespace game
