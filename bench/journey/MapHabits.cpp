// The traveller plays a few levels a day on the map that the calendar offers, and buys no keys.
#include "Traveller.h"
#include "features/events/EventManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace journey {
namespace {

constexpr int LEVELS_A_DAY = 3, MOST_NODES = 10;

bool mayPlay(const Traveller& player) {
    return player.today.mapLevels < LEVELS_A_DAY && Traveller::hearts() > 0;
}

bool visitAMap(Traveller& player) {
    if (player.today.hasSeenAMap || !player.hasPlayedForAWhile() || !mayPlay(player)) return false;
    const auto visit = [&player](const char* badge) { return player.visit(badge); };
    if (!std::ranges::any_of(std::array{"WNWBadge", "BNBBadge", "ETTBadge", "TVTBadge"}, visit)) return false;
    // Home ignores taps while it is busy.
    player.today.hasSeenAMap = player.waitUntil(game::FLPopUpManager::getCurrentPopUp, 2);
    return true;
}

bool lacksKeys() {
    const game::EventDef* map = game::Singleton::eventManager().flowEvent();
    if (!map || !map->isPaidWithKeys()) return false;
    return game::Singleton::eventManager().keysForALevel(map->id) >
           game::Singleton::user().getKeyTotalAmount(map->id);
}

bool playANode(Traveller& player, std::string_view prefix, std::string_view button) {
    for (int node = 0; node < MOST_NODES && mayPlay(player) && !lacksKeys(); ++node) {
        if (!player.pressIfReachable(std::string(prefix).append(std::to_string(node)).append(button)))
            continue;
        ++player.today.mapLevels;
        player.wait(4);  // the keys may still fly to the map
        return true;
    }
    return player.pressIfReachable("button_close");
}

const Habit HABITS[] = {
    {Urge::Visit, visitAMap},
    {"MiniMapDisplayPopup", [](Traveller& player) { return playANode(player, "node", "/containerButton"); }},
    {"MinimapTerritoryPopup", [](Traveller& player) { return playANode(player, "node_", ""); }},
    {"TerritoryDisplayPopup",
     [](Traveller& player) {
         return player.pressIfReachable("startButton") || playANode(player, "stall", "/nodeButton");
     }},
};

}  // namespace
}  // namespace journey
