// Chooses the layout that replaces a level popup's usual one during a live event or in a hard level.
#include "features/events/EventManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

namespace {

bool isHard(int levelId) {
    const auto entry = HardLevelConfigVO::entryOf(levelId);
    return entry && entry->treatment != HardLevelDataVO::NONE &&
           BootstrapConfig::getFeaturesConfig()->hard_level_spinner_enabled;
}

}  // namespace

std::optional<std::string> UIBuilderPopup::checkModifiedLayout(std::string_view popupName, int levelId) {
    const int level = levelId < 0 ? Singleton::user().currentLevelId() : levelId;
    const bool hard = isHard(level);
    std::optional<std::string> choice = Singleton::eventManager().layoutFor(popupName, level, hard);
    if (!choice && hard) {
        choice =
            BootstrapConfig::getConfig(ConfigsNames::POPUP_MODIFIER_CONFIG)["hard_level_nodes"][popupName]
                .toString();
    }
    return choice && BootstrapConfig::getLayout(*choice).isObject() ? choice : std::nullopt;
}

}  // namespace game
