// Once the friends have arrived the traveller signs in, reads his letters, and sends everybody a heart a day.
#include "Traveller.h"
#include "features/social/SocialInterface.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/requests/GameSocialHelper.h"
#include "services/GameConfig.h"
#include "services/player/User.h"

namespace journey {
namespace {

using namespace game;

bool visitTheFriends(Traveller& player) {
    if (Singleton::user().unlockedLevelId() < Singleton::gameConfig().FB_CONNECT_POPUP_LEVEL) return false;
    const bool connected = Singleton::socialInterface().isFacebookConnected();
    const bool hasReasons =
        !connected || !InboxManager::instance().data().empty() || GameSocialHelper::hasFriendsToSend();
    if (!hasReasons) return player.shows("SocialScreen") && player.visit("dioramaTab/button");
    if (!player.shows("SocialScreen")) return player.visit("socialTab");
    if (!connected) return player.visit("SocialScreen/connectButton");
    return player.visit("FacebookMessageElement/claimButton") || player.visit("SocialScreen/sendLives");
}

bool agreeOnThePhone(Traveller& player) {
    return player.pressIfReachable("PhoneSheet/login") || player.pressIfReachable("PhoneSheet/send");
}

bool chooseEverybody(Traveller& player) {
    const bool hasChosen = player.shows("FacebookLivesPopup/checkIconImage");
    return player.pressIfReachable(hasChosen ? "sendLivesButton" : "checkboxButton") || player.dismiss();
}

const Habit HABITS[] = {
    {Urge::Visit, visitTheFriends},
    {Urge::Now, agreeOnThePhone},
    {"ConnectToFacebookPopup", [](Traveller& player) { return player.pressIfReachable("connectButton"); }},
    {"ConnectingPopup", [](Traveller&) { return false; }},  // he waits
    {"FacebookLivesPopup", chooseEverybody}};

}  // namespace
}  // namespace journey
