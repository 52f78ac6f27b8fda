// Which layout a live event or a hard level puts in the place of a level popup's own.
#include "features/events/EventManager.h"
#include "features/level/HardLevelConfigVO.h"
#include "services/SessionFlagsVO.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

namespace {

using Choice = std::optional<std::string>;  // none: look further. An empty name: the popup's own layout

bool isHard(int levelId) {
    const auto entry = HardLevelConfigVO::entryOf(levelId);
    return entry && entry->treatment != HardLevelDataVO::NONE &&
           BootstrapConfig::getFeaturesConfig()->hard_level_spinner_enabled;
}

bool definesPopup(const EventDef& event, std::string_view popupName) {
    return event.enabled && !event.completed && event.popups.has(popupName);
}

Choice fromMapEvent(const EventDef* event, std::string_view popupName) {
    if (!event || !definesPopup(*event, popupName)) return {};
    const rt::Value& hardGoal = event->goals[event->progress["eventModPosition"].toInt(-1)];
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
    const bool atHardGoal = event->minimap["hardLevels"].toBool() && level && hardGoal.isObject() &&
                            hardGoal["level"].toInt() == level->numericId;
    return event->popups[popupName][atHardGoal ? "hard_event_layout" : "layout"].toString();
}

Choice fromActiveEvents(std::string_view popupName, bool hard) {
    using Names = UIBuilderPopup;
    const bool isLeaderboard = popupName == Names::POPUP_NAME_LEADBOARD ||
                               popupName == Names::POPUP_NAME_LEADERBOARD_ITEM ||
                               popupName == Names::POPUP_NAME_LEADERBOARD_HELP;
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        if (!definesPopup(event, popupName)) continue;
        const rt::Value& popup = event.popups[popupName];
        if (isLeaderboard) return popup["layout"].toString();
        if (popupName == Names::POPUP_NAME_FAILED && event.progress["count"].toInt() == 0) return {};
        if (hard && !popup["hard_layout"].text().empty()) return popup["hard_layout"].toString();
        if (!popup["nonevent_layout"].text().empty()) return popup["nonevent_layout"].toString();
    }
    return {};
}

}  // namespace

std::optional<std::string> UIBuilderPopup::checkModifiedLayout(std::string_view popupName, int levelId) {
    const bool hard = isHard(levelId < 0 ? Singleton::user().currentLevelId() : levelId);
    const std::string& mapFlow = Singleton::sessionFlags().minimapCurrentFlow;
    Choice choice = mapFlow.empty()
                        ? fromActiveEvents(popupName, hard)
                        : fromMapEvent(Singleton::eventManager().getActiveEventById(mapFlow), popupName);
    if (!choice && hard) {
        choice =
            BootstrapConfig::getConfig(ConfigsNames::POPUP_MODIFIER_CONFIG)["hard_level_nodes"][popupName]
                .toString();
    }
    return choice && BootstrapConfig::getLayout(*choice).isObject() ? choice : std::nullopt;
}

}  // namespace game
