// Once the game offers friends, the traveller signs in, opens the letters, and sends everyone a heart a day.
#include "Traveller.h"
#include "features/social/SocialInterface.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/Letters.h"
#include "features/social/requests/GameSocialHelper.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/GameConfig.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace journey {
namespace {

using namespace game;

// A heart stays in its letter until there is room for it.
std::optional<int> letterToOpen() {
    LifeManager& lives = Singleton::lifeManager();
    const bool hasRoom = lives.canSpawnMoreLife() && !lives.infiniteActive();
    for (int place = 0; const auto& letter : InboxManager::instance().data()) {
        if (!Letters::canBeAnswered(*letter)) continue;
        if (hasRoom || letter->giftType != GameSocialHelper::RQ_TYPE_LIFE) return place;
        ++place;
    }
    return {};
}

bool claimALetter(Traveller& player, int place) {
    auto* list = dynamic_cast<rt::ScrollContainer*>(player.find("scrollNotification"));
    // The page looks for wishes that can be answered again only when the player comes back to it.
    if (!list || list->content().numChildren() <= place) return player.visit("dioramaTab/button");
    auto& letter = dynamic_cast<rt::Container&>(list->content().childAt(place));
    if (const auto finger = player.reachablePointOf(*letter.find<ContainerButton>("_claimButton")))
        return player.tap(*finger), true;
    const rt::Weak<rt::Container> moved(letter);  // the page may lay its letters out anew
    const float before = letter.globalBounds().y;
    const rt::Point middle = list->globalBounds().center();
    player.swipe(middle, {middle.x, middle.y + (before < middle.y ? 200 : -200)}, 0.3);
    player.wait(1);
    return !moved || moved.get()->globalBounds().y != before;
}

// If signing in fails, the traveller tries again tomorrow.
bool visitTheFriends(Traveller& player) {
    constexpr std::string_view CONNECT = "SocialScreen/connectButton";
    if (Singleton::user().unlockedLevelId() < Singleton::gameConfig().FB_CONNECT_POPUP_LEVEL) return false;
    const bool connected = Singleton::socialInterface().isFacebookConnected();
    const std::optional<int> letter = letterToOpen();
    const bool mayConnect = !connected && !player.today.visited.contains(CONNECT);
    if (!mayConnect && !letter && !(connected && GameSocialHelper::hasFriendsToSend()))
        return player.shows("SocialScreen") && player.visit("dioramaTab/button");
    if (!player.shows("SocialScreen")) {
        if (!player.visit("socialTab")) return false;
        player.wait(1);  // the page takes no taps while it moves in; a story may open instead
        return player.shows("SocialScreen");
    }
    if (mayConnect) return player.visitOnceADay(CONNECT);
    return letter ? claimALetter(player, *letter) : player.visit("SocialScreen/sendLives");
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
    {"ConnectingPopup", [](Traveller&) { return false; }},  // there is nothing to press
    {"FacebookLivesPopup", chooseEverybody}};

}  // namespace
}  // namespace journey
