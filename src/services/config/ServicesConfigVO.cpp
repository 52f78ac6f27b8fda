#include "services/config/ServicesConfigVO.h"

namespace game {

static std::string withoutPackage(const std::string& className) {
    return className.substr(className.rfind('.') + 1);
}

Config<ServicesConfigVO> ServicesConfigVO::get() {
    return BootstrapConfig::getConfig<ServicesConfigVO>(ConfigsNames::SERVICES_CONFIG);
}

const rt::FieldList& ServicesConfigVO::fields() {
    static const rt::FieldList list{{"definitions", &ServicesConfigVO::definitions}};
    return list;
}

void ServicesConfigVO::afterRead(const rt::Value& document) {
    if (document.empty()) return;
    for (const auto& [requested, serving] : std::exchange(definitions, {}))
        definitions[withoutPackage(requested)] = withoutPackage(serving);

    const bool questV2 = BootstrapConfig::getConfig(ConfigsNames::COLLECTIONS_CONFIG)["questV2"].toBool();
    definitions["GenericQuestManager"] = questV2 ? "QuestManagerV2" : "QuestsManager";
}

}  // namespace game
