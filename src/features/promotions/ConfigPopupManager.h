#pragma once
#include "services/player/RequirementChecker.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

// One of the popups that "PopupsConfig" lists under a name.
struct PopupDef {
    std::string class_name;  // the popup's class; see ui/popups/PopupClasses.h
    int one_time_show = 0;
    rt::Value params;
    SimpleRequirement start_condition;  // if it is missing, the popup never opens

    static const rt::FieldList& fields();
};

// Opens one of the popups that "PopupsConfig" lists under a name: the first whose condition holds.
class ConfigPopupManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "ConfigPopupManager";
    static constexpr std::string_view GATE_POPUP = "gate_popup", LIKE_POPUP = "like_app",
                                      RATE_POPUP = "rate_app";
    static ConfigPopupManager& instance();

    void init();
    // True if a popup was queued. The other arguments are those of pushToQueue.
    bool showPopup(std::string_view name, rt::Action callback = nullptr, TweenMotion = nullptr,
                   BaseUIBuilderPopup::OverlayFactory = nullptr);

private:
    rt::Value _popupDict;
};

}  // namespace game
