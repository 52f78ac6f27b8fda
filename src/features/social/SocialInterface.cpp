#include "features/social/SocialInterface.h"

#include "features/social/FacebookManager.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "services/ServicesManager.h"

namespace game {

SocialInterface& Singleton::socialInterface() {
    return service<SocialInterface>();
}

void SocialInterface::init() {
    FacebookManager& facebook = FacebookManager::instance();
    facebook.init();
    VantorIdentityManager::instance().init();
    on(facebook, SocialEventType::LOGOUT, [this] {
        SocialDataManager::instance().friends().reset();
        refresh({.me = true});
    });
}

bool SocialInterface::isFacebookConnected() const {
    return FacebookManager::instance().connected();
}

bool SocialInterface::isVantorIdentityConnected() const {
    return VantorIdentityManager::instance().connected();
}

void SocialInterface::refresh(SocialRefresh wanted) {
    if (isFacebookConnected()) return FacebookManager::instance().refresh(wanted);
    VantorIdentityManager::instance().refresh(wanted);
}

void SocialInterface::getFriends(ISocialLibrary::Callback success, ISocialLibrary::Callback failure) {
    if (isFacebookConnected()) return FacebookManager::instance().getFriends(success, failure);
    VantorIdentityManager::instance().getFriends(success, failure);
}

}  // namespace game
