#include "services/player/RequirementChecker.h"

#include "services/Singleton.h"
#include "services/player/PlaySessionManager.h"
#include "services/player/User.h"

namespace game {

static std::optional<int> counterNamed(std::string_view type) {
    if (type == "current_level") return Singleton::user().currentMapLevel();
    if (type == "unlocked_level") return Singleton::user().unlockedLevelId();
    if (type == "play_days") return Singleton::playSessionManager().play_days();
    if (type == "play_sessions") return Singleton::playSessionManager().play_sessions();
    return std::nullopt;
}

const rt::FieldList& SimpleRequirement::fields() {
    static const rt::FieldList list{{"type", &SimpleRequirement::type},
                                    {"condition", &SimpleRequirement::condition},
                                    {"value", &SimpleRequirement::value}};
    return list;
}

bool RequirementChecker::canStart(const SimpleRequirement& requirement) {
    const auto& [type, condition, value] = requirement;
    const auto counter = counterNamed(type);
    if (!counter) return false;
    if (condition == "e") return std::to_string(*counter) == value;
    if (condition == "ne") return std::to_string(*counter) != value;

    const double wanted = rt::textToNumber(value);  // if this is NaN, every comparison is false
    if (condition == "l") return *counter < wanted;
    if (condition == "g") return *counter > wanted;
    if (condition == "le") return *counter <= wanted;
    return condition == "ge" && *counter >= wanted;
}

}  // namespace game
