// The traveller plays the free heist, leaves after the first golden floor, and never pays to play on.
#include "Traveller.h"
#include "features/heist/HeistManager.h"

namespace journey {
namespace {

constexpr int BEHIND_THE_GOLD = 6;

bool playTheHeist(Traveller& player) {
    const game::HeistManager& heist = game::Singleton::heistManager();
    if (player.pressIfReachable("keepPlayingLeaveButton")) return true;
    if (heist.getCurrentFloorLevel() >= BEHIND_THE_GOLD) return player.pressIfReachable("bounceButton");
    const std::string door = std::to_string(player.whim().below(game::HeistStateManager::DOORS));
    return heist.heistStateManager().awaitsPick() &&
           player.pressIfReachable("doorContainer" + door + "/doorButton");
}

template <const char* button> bool press(Traveller& player) {
    return player.pressIfReachable(button);
}
constexpr char EXIT[] = "exitButton", LEAVE[] = "leaveButton";

const Habit HABITS[] = {
    {Urge::Visit,
     [](Traveller& player) {
         const game::HeistManager& heist = game::Singleton::heistManager();
         return heist.isHeistActive() && heist.isFreeEquipmentAvailable() && player.visit("HeistBadge");
     }},
    {"HeistHelpPopup",  // its last page also has a button back to the first
     [](Traveller& player) { return player.pressIfReachable("heistPlay") || player.pressLargestButton(); }},
    {"HeistIntroPopup",
     [](Traveller& player) {
         const bool isFree = game::Singleton::heistManager().isFreeEquipmentAvailable();
         return isFree ? player.pressIfReachable("playTheHeistButton") : player.dismiss();
     }},
    {"HeistPlayPopup", playTheHeist},
    {"HeistAreYouSureWinPopup", press<EXIT>},
    {"HeistAreYouSureLosePopup", press<EXIT>},
    {"HeistEndWinPopup", press<LEAVE>},
    {"HeistEndLosePopup", press<LEAVE>},
};

}  // namespace
}  // namespace journey
