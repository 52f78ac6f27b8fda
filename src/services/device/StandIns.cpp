// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "services/ServicesManager.h"
#include "services/device/CrashUploader.h"
#include "services/device/VantorMobileWrapper.h"

namespace game {

CrashUploader& Singleton::crashUploader() {
    return service<CrashUploader>();
}

VantorMobileWrapper& Singleton::vantorMobile() {
    return service<VantorMobileWrapper>();
}

}  // namespace game
