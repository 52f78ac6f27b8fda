// When to introduce the story, and the scenes that tutorials show.
#include "features/story/AssetLoaderController.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

bool storyIsNew(const TutorialDef&) {
    return !Singleton::user().narrativeFTUEShown() && Singleton::narrativeManager().enabled();
}

void noteSkipped() {
    bus().send(NotificationType::NARRATIVE_FTUE_SET_DOWN);
}

const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_NARRATIVE,
                                    {.isWanted = storyIsNew, .noteSkipped = noteSkipped}};

}  // namespace

bool TutorialNeighbours::storyIsSwitchedOn() {
    return Singleton::narrativeManager().switchedOn();
}

void TutorialNeighbours::playVignette(std::string_view key) {
    const auto goOn = [] { bus().send(NotificationType::TAP); };
    if (storyIsSwitchedOn()) return goOn();
    AssetLoaderController::instance().loadScenesForVignettesOnDemand(
        [goOn, key = std::string(key)] {
            rt::make<VignettePopup>(key, goOn, VignetteOptions{.reloadWorldAssets = true})->displayPopUp();
        },
        key);
}

}  // namespace game
