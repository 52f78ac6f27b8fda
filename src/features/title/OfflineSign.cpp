#include "features/title/OfflineSign.h"

#include "runtime/clock/Tween.h"
#include "runtime/layout/LayoutElement.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

const rt::LayoutClasses::Entry ENTRY{"OfflineSign",
                                     [](rt::LayoutElement&) { return rt::make<OfflineSign>(); }};

}  // namespace

void OfflineSign::build() {
    ContainerButton::build();
    on(*this, rt::ADDED_TO_STAGE, [this] { setVisible(!Singleton::networkAvailable()); });
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) { show(!online); });
    tap(this, [] { rt::make<NetworkUnavailablePopup>()->displayPopUp(); });
}

void OfflineSign::show(bool offline) {
    setVisible(offline);
    setScale(0);
    tween(*this, 0.35).scale(1).ease(rt::ease::BackOut);
}

}  // namespace game
