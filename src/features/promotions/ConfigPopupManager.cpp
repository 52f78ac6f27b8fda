#include "features/promotions/ConfigPopupManager.h"

#include "data/Log.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {

const rt::FieldList& PopupDef::fields() {
    static const rt::FieldList list{{"class_name", &PopupDef::class_name},
                                    {"one_time_show", &PopupDef::one_time_show},
                                    {"params", &PopupDef::params},
                                    {"start_condition", &PopupDef::start_condition}};
    return list;
}

ConfigPopupManager& ConfigPopupManager::instance() {
    return Singleton::service<ConfigPopupManager>();
}

void ConfigPopupManager::init() {
    _popupDict = BootstrapConfig::getConfig(ConfigsNames::POPUPS_CONFIG);
}

bool ConfigPopupManager::showPopup(std::string_view name, rt::Action callback, TweenMotion motion,
                                   BaseUIBuilderPopup::OverlayFactory overlay) {
    const User& user = Singleton::user();
    try {
        for (const PopupDef& candidate : rt::readRecord<std::vector<PopupDef>>(_popupDict[name])) {
            if (!RequirementChecker::canStart(candidate.start_condition)) continue;
            if (candidate.one_time_show && user.isPopupShowed(name)) continue;
            const rt::Ref<BaseUIBuilderPopup> popup = makePopupNamed(candidate.class_name);
            if (!popup) continue;
            rt::Action shown = [key = candidate.one_time_show ? std::string(name) : std::string(),
                                then = std::move(callback)] {
                if (!key.empty()) Singleton::user().recordPopupShownTime(key);
                if (then) then();
            };
            popup->pushToQueue(std::move(shown), std::move(motion), std::move(overlay));
            return true;
        }
    } catch (const std::exception& error) {
        rt::getLogger("Popups").error("[ConfigPopupManager] showPopup error: %s", error.what());
    }
    return false;
}

}  // namespace game
