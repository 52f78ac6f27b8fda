#include "app/developer/popups/DEVAvatarsTools.h"

#include "app/developer/ConfigPatch.h"
#include "features/social/avatars/AvatarGoals.h"
#include "runtime/navigation/Header.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/screens/LayoutUtils.h"

namespace game {
namespace {

constexpr std::string_view LEVEL_GOALS[]{"OF Level Beat",     "Capsule Level Beat",  "Vessa Level Beat",
                                         "Path Level Beat",   "KRZD Level Beat",     "Quillon Level Beat",
                                         "Tebbin Level Beat", "Vossberg Level Beat", "Ostrich Level Beat",
                                         "Reaper Level Beat"};

rt::Value levelProgress() {
    const rt::Value counts =
        Singleton::user().getFeatureData(UserData::F_AVATARS, UserData::DM_LEVEL_PROGRESS);
    return counts.isObject() ? counts : rt::Value::object();
}

void patchFeature(std::string_view member, rt::Value value) {
    patchConfig<FeaturesConfigVO>(ConfigsNames::FEATURES_CONFIG, {"avatarFeature", member}, std::move(value));
}

}  // namespace

DEVAvatarsTools::DEVAvatarsTools()
    : FormPopup("Avatars", {0.9f * LayoutUtils::stageWidth(), 0.8f * LayoutUtils::stageHeight()}, 350) {}

void DEVAvatarsTools::build() {
    FormPopup::build();
    setName("DEVAvatarsTools");
    const rt::Value feature = BootstrapConfig::getFeaturesConfig()->avatarFeature;
    auto& enabled = addField<rt::ToggleSwitch>("Feature Enabled: ");
    enabled.setSelected(feature["enabled"].toBool());
    on(enabled, rt::CHANGE, [&enabled] { patchFeature("enabled", enabled.selected()); });
    addNumber("Avatars per row: ", feature["avatarsPerRow"].toInt(), 1,
              [](int count) { patchFeature("avatarsPerRow", count); });
    form().add<rt::Header>("LEVEL MODES").setWidth(formWidth());
    for (const std::string_view goal : LEVEL_GOALS) addGoal(goal);
    addButton("Close", [this] { removePopUp(); });
}

void DEVAvatarsTools::addGoal(std::string_view name) {
    const std::string key(AvatarGoals::goalKeyOf(name));
    addNumber(std::string(name) + ": ", levelProgress()[key].toInt(), 0, [key](int count) {
        Singleton::user().setFeatureData(UserData::F_AVATARS, UserData::DM_LEVEL_PROGRESS,
                                         levelProgress().set(key, count));
    });
}

rt::TextInput& DEVAvatarsTools::addNumber(std::string_view label, int value, int least,
                                          rt::Function<void(int)> changed) {
    rt::TextInput& input = addInput(label, std::to_string(value), 100);
    on(input, rt::FOCUS_OUT, [&input, least, changed = std::move(changed)] {
        const int typed = std::max(rt::Value(input.text()).toInt(), least);
        input.setText(std::to_string(typed));
        changed(typed);
    });
    return input;
}

}  // namespace game
