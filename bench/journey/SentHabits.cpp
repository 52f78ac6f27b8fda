// No button in the town leads to three events: Firefly Jar, Morning Post and Catch of the Day. With
// --all-events this file opens them once a day. The traveller plays levels for the jar, opens the day's
// letter, and buys as many boxes as the coal pays for.
#include "Traveller.h"
#include "features/events/EventManager.h"
#include "features/events/EventTypes.h"
#include "features/promotions/PopupFlowManager.h"
#include "services/player/User.h"

namespace journey {
namespace {

using namespace game;

bool sendTo(Traveller& player, std::string_view type) {
    const EventDef* event = Singleton::eventManager().getActiveEvent(type);
    if (!player.nature.isSentEverywhere || !event || !player.today.visited.emplace(type).second) return false;
    Singleton::popupFlowManager().eventPlayPopup(*event);
    return true;
}

bool goWhereHeIsSent(Traveller& player) {
    constexpr int MOST_LEVELS = 3;
    if (sendTo(player, EventTypes::EVENT_TYPE_LOG_IN) || sendTo(player, EventTypes::EVENT_TYPE_MYSTERY_BOX))
        return true;
    return player.hasPlayedForAWhile() && player.today.mapLevels < MOST_LEVELS && Traveller::hearts() > 0 &&
           sendTo(player, EventTypes::EVENT_TYPE_COLLECT_POINTS);
}

bool playForTheJar(Traveller& player) {
    constexpr int MOST_LEVELS = 6;
    if (player.today.mapLevels >= MOST_LEVELS || Traveller::hearts() == 0) return player.dismiss();
    player.today.mapLevels += player.pressIfReachable("buttonStart");
    return true;
}

const Habit HABITS[] = {
    {Urge::Visit, goWhereHeIsSent},
    {"MinimapPointsPopup", playForTheJar},
    {"EventCalendarPopup",
     [](Traveller& player) { return player.pressIfReachable("claimBtn") || player.dismiss(); }},
    {"EventMysteryBoxPopup", [](Traveller& player) {
         return (!player.shows("smallLockedImg") && player.pressIfReachable("mboxSmallBtn")) ||
                player.dismiss();
     }}};

}  // namespace
}  // namespace journey
