// When to introduce the collections: to players who have not opened a box yet.
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxRewardSequence.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/player/User.h"

namespace game {
namespace {

bool collectionsAreNew(const TutorialDef&) {
    const User& user = Singleton::user();
    return !user.getOneTimeSeen(TutorialManager::FTUE_COLLECTIONS) &&
           std::ranges::none_of(BoxShelves::all(), [&user](const BoxStoreItemVO& box) {
               return user.getBoxPurchases(box.box_id) > 0;
           });
}

// The lesson's gift is opened all the same.
void noteSkipped() {
    Singleton::user().setOneTimeSeen(TutorialManager::FTUE_COLLECTIONS);
    if (const auto gift = BoxShelves::unopenedGift())
        BoxRewardSequence::show(*gift, BoxOpening::openInTheTutorial(*gift));
}

const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_COLLECTIONS,
                                    {.isWanted = collectionsAreNew, .noteSkipped = noteSkipped}};

}  // namespace
}  // namespace game
