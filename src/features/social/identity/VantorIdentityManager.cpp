#include "features/social/identity/VantorIdentityManager.h"

#include "features/social/SocialInterface.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/analytics/Logging.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/gs/social/IdentityManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

constexpr int LAST_LEVEL_WITHOUT = 5;
constexpr std::string_view AVATARS = "vantor/avatar/", UNNAMED = "default";

struct GenericProfile {
    std::string_view name;
    int picture;
};
constexpr GenericProfile GENERIC_PROFILES[] = {{"Alder", 1},   {"Bramble", 2}, {"Clover", 3},  {"Damson", 4},
                                               {"Fern", 5},    {"Hazel", 6},   {"Juniper", 8}, {"Linnet", 9},
                                               {"Medlar", 10}, {"Osier", 11},  {"Quince", 12}};

bool isUnlocked() {
    return FeaturesConfig::TOVREL_ENABLED() && Singleton::user().unlockedLevelId() > LAST_LEVEL_WITHOUT;
}

}  // namespace

VantorIdentityManager& VantorIdentityManager::instance() {
    return Singleton::service<VantorIdentityManager>();
}

void VantorIdentityManager::init() {
    if (!FeaturesConfig::TOVREL_ENABLED()) return;
    on(bus(), NotificationType::USER_LEVEL_UP, [this] { startup(); });
}

void VantorIdentityManager::startup() {
    if (_isStarted || !isUnlocked()) return;
    _isStarted = true;
    // A network's profile came with the login. If fetching it again failed, the player would be signed out.
    const bool isSignedIn = Singleton::socialInterface().isFacebookConnected();
    SocialDataManager::instance().refresh({.me = !isSignedIn}, guarded([this] { checkForDefault(); }));
}

bool VantorIdentityManager::connected() const {
    return _isStarted && FeaturesConfig::TOVREL_ENABLED();
}

std::string VantorIdentityManager::displayName() const {
    return Singleton::gs().isInitialized() ? Singleton::gs().displayManager().displayName() : "";
}

std::string VantorIdentityManager::displayImage() const {
    return Singleton::gs().isInitialized() ? Singleton::gs().displayManager().displayImage() : "";
}

std::string VantorIdentityManager::userId() const {
    const std::string socialId = Singleton::gs().socialId();
    return socialId.empty() ? Singleton::gs().clientId() : socialId;
}

void VantorIdentityManager::refresh(SocialRefresh wanted) {
    if (connected()) SocialDataManager::instance().refresh(wanted);
}

void VantorIdentityManager::getFriends(ISocialLibrary::Callback success, ISocialLibrary::Callback failure) {
    if (!isUnlocked()) return failure("Disabled");
    if (!Singleton::gs().isInitialized()) return failure("Offline");
    Singleton::gs().identityManager().getFriends(std::move(success),
                                                 [failure](const APIError& error) { failure(error.what()); });
}

// A name that the server made up is replaced by the name of one of the townsfolk.
void VantorIdentityManager::checkForDefault() {
    const std::string name = displayName();
    if (name.find(UNNAMED) == name.npos) return;
    const GenericProfile& profile = rt::runtime().random().pick(GENERIC_PROFILES);
    const std::string picture =
        std::string(GS::HOME).append(AVATARS) + std::to_string(profile.picture) + ".png";
    gs::DisplayManager& display = Singleton::gs().displayManager();
    display.changeDisplay(
        std::string(profile.name) + name.substr(3), picture, display.displayData(), [](const Value&) {},
        [](const APIError& error) {
            Logging::logToKibana({"[VantorIdentityManager] genericCallback method failed."});
            Logging::logToKibana({error.what()});
        });
}

}  // namespace game
