#include "features/social/identity/SIWAManager.h"

#include "services/gs/GS.h"
#include "services/gs/core/Utils.h"

namespace game {

SIWAManager& Singleton::siwaManager() {
    return service<SIWAManager>();
}

bool SIWAManager::isAppleConnected() const {
    return gs::SocialUtils::extractNetwork(Singleton::gs().socialId()) == gs::SocialUtils::APPLEID;
}

}  // namespace game
