#include "features/settings/HelpDesk.h"

#include "data/formats/Json.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/device/Helpshift.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/User.h"

namespace game::HelpDesk {
namespace {

using namespace help;

}  // namespace

rt::Value withPossessions(rt::Value player) {
    const User& user = Singleton::user();
    player.set("coins", user.getCurrencyBalance("coins"))
        .set("pregame", user.pregameBoosters())
        .set("ingame", user.gameBoosters());
    if (const auto stage = stageOfDifficulty()) player.set("everyoneHard", *stage);
    return player;
}

ConversationWindow conversationAboutThePlayer() {
    const SocialInterface& social = Singleton::socialInterface();
    const auto device = Singleton::vantorMobile().deviceInfo();
    const bool connected = social.isFacebookConnected();

    ConversationWindow window;
    const auto addLine = [&window](const char* key, std::string_view text) {
        window.addCustomIssueField(SingleLineCustomIssueField(key, std::string(text)));
    };
    window.addCustomIssueField(DropDownCustomIssueField("game", "Hollowmere: Gribblewick"));
    addLine("client_id", gs::playerAlias());
    addLine("facebook_id", connected ? SocialDataManager::instance().me().profile().fbUid : "Guest");
    if (Singleton::siwaManager().isAppleConnected()) addLine("apple_id", Singleton::gs().socialId());
    addLine("game_version", Singleton::gameConfig().VERSION);
    addLine("language", Singleton::gameConfig().language);
    addLine("device_model", device.deviceModel);
    addLine("os", device.osVersion);
    addLine("platform", PlatformUtil::getPlatform());
    window.addCustomIssueField(NumberCustomIssueField("game_level", Singleton::user().unlockedLevelId()));
    window.addCustomIssueField(BooleanCustomIssueField("facebook_connected", connected));
    window.addCustomIssueField(BooleanCustomIssueField("vip_player", Singleton::user().isPayer()));
    window.addCustomIssueField(
        MultiLineCustomIssueField("extra_data", rt::toJson(withPossessions(rt::Value::object()))));
    return window;
}

void open() {
    Helpshift& desk = Singleton::service<Helpshift>();
    if (!desk.initialized()) return PlatformUtil::sendToCS();
    FAQWindow articles;
    articles.conversationWindow = conversationAboutThePlayer();
    if (!tryNative([&] { desk.show(articles); })) PlatformUtil::sendToCS();
}

}  // namespace game::HelpDesk
