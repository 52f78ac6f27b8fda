/*
 * Puts a tutorial of the test's own choosing in place of the packaged ones and shows which places
 * it leaves open to touch. A test begins the tutorial, lets commands run in it, asks for the open
 * points and ends it. The state is in the game's singletons, so a tutorial that isn't ended stays
 * for whatever runs next.
 */
#include "support/Tutorials.h"

#include "data/formats/Json.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/UIOverlay.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/config/BootstrapConfig.h"

namespace test {

using game::Singleton;

void loadTutorials(std::string_view entries) {
    Singleton::bootstrapConfig().store("TutorialConfig",
                                       rt::Value::object({{"tutorial", rt::parseJson(entries)}}));
    Singleton::tutorialManager().init();
}

void beginTutorial(std::initializer_list<std::string_view> commands) {
    loadTutorials(R"({"HELD": {"id": "HELD", "forced": true, "steps": [{"next_trigger": {}}],
                               "start_trigger": {"origin": "tutorial", "name": "immediate"}}})");
    Singleton::tutorialManager().startTutorialWithId("HELD");
    // The start gets a moment to take effect before the commands are executed.
    rt::runtime().run(0.05);
    for (const std::string_view command : commands)
        Singleton::gameCommandDispatcher().executeCommandFromString(command);
}

void endTutorial() {
    Singleton::tutorialManager().reset();
}

// Empty both when there is no dim layer and when none of its holes can be clicked.
std::vector<rt::Point> openInTheTutorial() {
    std::vector<rt::Point> open;
    if (const game::UIOverlay* layer = game::UIOverlayManager::instance().dimLayer())
        for (const game::hole::Hole& hole : layer->holes())
            if (game::hole::isClickable(hole)) open.push_back(game::hole::boundsOf(hole).center());
    return open;
}

}  // namespace test
