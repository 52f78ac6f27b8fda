#include "app/developer/popups/DEVGeneralInformation.h"

#include "features/social/data/SocialDataManager.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/social/Facebook.h"
#include "services/gs/GS.h"

namespace game {

void DEVGeneralInformation::build() {
    FormPopup::build();
    setName("DEVGeneralInformation");
    const GameConfig& game = Singleton::gameConfig();
    const Facebook& network = Facebook::instance();
    const auto add = [this](std::string label, std::string_view value) { addText(label.append(value)); };
    const auto addFlag = [&add](std::string label, bool flag) { add(label, flag ? "true" : "false"); };

    add("Facebook Id: ", SocialDataManager::instance().me().profile().fbUid);
    add("Client Id: ", Singleton::gs().clientId());
    add("Game Version: ", game.descriptor["versionNumber"].toString());
    addText(" ");
    add("Platform: ", PlatformUtil::getPlatform());
    add("Vendor: ", game.VENDOR.empty() ? PlatformUtil::PLATFORM_DESKTOP : game.VENDOR);
    add("JUDI: ", Singleton::vantorMobile().deviceInfo().judi);
    add("FB ID: ", network.userId());
    addFlag("Cloud Games Connected: ", network.gamingServices().cloudGames.initialized());
    addFlag("Facebook.isSessionValid: ", network.isSessionValid());
    addButton("Close", [this] { removePopUp(); });
}

}  // namespace game
