#include "features/loading/LoadingPopup.h"

#include "data/Log.h"
#include "services/bus/NotificationType.h"

namespace game {

static constexpr rt::Logger LOG = rt::getLogger("LoadingPopup");

void leaveOnceLoaded(BaseUIBuilderPopup& popup, rt::Scope& ofThePopup) {
    constexpr int PATIENCE_SECONDS = 30;
    ofThePopup.once(bus(), NotificationType::HIDE_LOADING_POPUP, [&popup] { popup.onExit(); });
    ofThePopup.after(PATIENCE_SECONDS, [&popup] {
        LOG.error("Nobody ended %s", popup.name().c_str());
        popup.onExit();
    });
}

}  // namespace game
