#include "services/worlds/HardLevelConfigVO.h"

#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {

namespace {
constexpr std::string_view TREATMENTS[] = {"", "Hard", "Super Hard"};
}

void fromValue(const rt::Value& value, HardLevelDataVO::Treatment& treatment) {
    const auto found = std::ranges::find(TREATMENTS, value.text());
    treatment = HardLevelDataVO::Treatment(found == std::end(TREATMENTS) ? 0 : found - TREATMENTS);
}

rt::Value toValue(HardLevelDataVO::Treatment treatment) {
    return TREATMENTS[treatment];
}

const rt::FieldList& HardLevelDataVO::fields() {
    using VO = HardLevelDataVO;
    static const rt::FieldList list{
        {"world", &VO::world},
        {"level", &VO::level},
        {"treatment", &VO::treatment},
        {"loot", &VO::loot},
    };
    return list;
}

Config<HardLevelConfigVO> HardLevelConfigVO::get() {
    return BootstrapConfig::getMappedConfig<HardLevelConfigVO>(ConfigsNames::HARD_LEVEL_CONFIG);
}

std::optional<HardLevelDataVO> HardLevelConfigVO::entryOf(int levelId) {
    const Config<HardLevelConfigVO> config = get();
    const auto found = config->definitions.find(levelId);
    if (found == config->definitions.end()) return {};
    return found->second;
}

const rt::FieldList& HardLevelConfigVO::fields() {
    static const rt::FieldList list{{"ab", &HardLevelConfigVO::ab},
                                    {"definitions", &HardLevelConfigVO::definitions}};
    return list;
}

bool HardLevelConfigVO::isFirstHardTry(int levelId) {
    const User& user = Singleton::user();
    const std::optional<HardLevelDataVO> hard = entryOf(levelId);
    return hard && hard->treatment != HardLevelDataVO::NONE &&
           user.getLevelValue("statsFails", levelId) == 0 &&
           user.getLevelValue("statsAttempts", levelId) == 1;
}

}  // namespace game
