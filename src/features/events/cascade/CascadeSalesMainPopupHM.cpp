#include "features/events/cascade/CascadeSalesMainPopupHM.h"

#include "features/events/cascade/CascadeSalesLayoutElement.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/cascade/CascadeSalesToolsPopup.h"
#include "features/events/cascade/CascadeSalesTracking.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {

static const PopupClasses::Entry ENTRY{
    CascadeSalesMainPopupHM::NAME, [](const PopupContext&) -> rt::Ref<BaseUIBuilderPopup> {
        const CascadeSalesInstanceVO* instance = CascadeSalesSetup::getActiveEventInstance();
        return instance ? rt::make<CascadeSalesMainPopupHM>(*instance) : nullptr;
    }};

CascadeSalesMainPopupHM::CascadeSalesMainPopupHM(const CascadeSalesInstanceVO& instance)
    : UIBuilderPopup(NAME, CascadeSalesConfigVO::get()->layouts.mainPopup, BackKey::Closes),
      _instance(instance) {}

void CascadeSalesMainPopupHM::trackOpen(std::string_view) {
    CascadeSalesTracking::trackPopupShown(_layoutName);
}

void CascadeSalesMainPopupHM::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("exitButton", _exitButton);
    b.need("toolsButton", _toolsButton);
    b.need("layoutGroup", _layoutGroup);
    b.need("clock", _clock);
    b.need("time", _time);
}

void CascadeSalesMainPopupHM::init() {
    UIBuilderPopup::init();
    tap(_exitButton, [this] { onExit(); });
    _toolsButton->setVisible(Singleton::user().devMenusEnabled());
    tap(_toolsButton, [this] { rt::make<CascadeSalesToolsPopup>(_instance)->displayPopUp(); });
    auto& record = CascadeSalesPersistence::getInstance();
    record.recoverData(_instance);  // the sale may have begun after the player came home
    record.setEventShown(true);     // from now on this popup does not open by itself
    _rows = rt::make<CascadeSalesLayoutElement>(*_layoutGroup, *_sprite, _instance, _layoutName);

    _countdown = rt::make<TextFieldTimerUtil>(_instance.endTime.value_or(0), Singleton::serverTimeManager());
    _countdown->addTextField(*_time, TextFieldTimerUtil::Format::Simplified);
    _clock->setVisible(_countdown->timeLeft() < AbstractTimerUtil::OUT_OF_SIGHT_SECONDS);
    on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] {
        CascadeSalesTracking(_instance).trackEnd();
        closePopUp();
    });
}

void CascadeSalesMainPopupHM::onExit() {
    CascadeSalesTracking::trackPopupClick(_layoutName, "exit");
    UIBuilderPopup::onExit();
}

}  // namespace game
