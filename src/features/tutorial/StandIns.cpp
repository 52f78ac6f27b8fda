// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/tutorial/TutorialManager.h"
#include "services/ServicesManager.h"

namespace game {

UINarrationManager& Singleton::narrationManager() {
    return service<UINarrationManager>();
}

TutorialManager& Singleton::tutorialManager() {
    return service<TutorialManager>();
}

}  // namespace game
