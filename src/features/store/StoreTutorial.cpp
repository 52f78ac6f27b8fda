// The tutorials that introduce the store: each variant of the store has its own.
#include "features/store/StoreScreenController.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

const FeatureTutorial OF_THE_STORE{
    .isWanted =
        [](const TutorialDef& tutorial) {
            return !Singleton::user().storeFTUEShown() &&
                   StoreScreenController::isTutorialAvailable(tutorial.id);
        },
    .noteSkipped = [] { Singleton::user().setStoreFTUEShown(true); },
    .release =
        [] {
            bus().send(NotificationType::STORE_FTUE_ACTIVE, rt::Value::object({{"ftueActive", false}}));
        }};

const FeatureTutorials::Entry PLAIN{TutorialManager::FTUE_STORE, OF_THE_STORE};
const FeatureTutorials::Entry EXPANDED{TutorialManager::FTUE_EXPANDED_STORE, OF_THE_STORE};

}  // namespace
}  // namespace game
