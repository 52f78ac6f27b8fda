// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/promotions/CRMManager.h"
#include "services/ServicesManager.h"

namespace game {

CRMManager& Singleton::crmManager() {
    return service<CRMManager>();
}

}  // namespace game
