// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "services/ServicesManager.h"

namespace game {

NarrativeManager& Singleton::narrativeManager() {
    return service<NarrativeManager>();
}

SeasonalNarrativeManager& Singleton::seasonalNarrativeManager() {
    return service<SeasonalNarrativeManager>();
}

VignetteManager& Singleton::vignetteManager() {
    return service<VignetteManager>();
}

}  // namespace game
