// When the avatars are introduced.
#include "features/social/avatars/AvatarsManager.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

bool avatarsWereShown() {
    return Singleton::user().getFeatureData("Avatars", "avatarFTUE").toBool();
}

bool areNew(const TutorialDef&) {
    return !avatarsWereShown() && Singleton::avatarsManager().enabled();
}

void noteSkipped() {
    if (avatarsWereShown()) return;
    bus().send(NotificationType::FTUE_COMPLETE);
    Singleton::user().setFeatureData("Avatars", "avatarFTUE", true);
    Singleton::avatarsManager().checkUnlockedAvatars(AvatarsManager::From::Tutorial);
}

const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_AVATARS,
                                    {.isWanted = areNew, .noteSkipped = noteSkipped}};

}  // namespace
}  // namespace game
