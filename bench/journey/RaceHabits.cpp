// The traveller joins every race, and then plays levels as usual.
#include "Traveller.h"
#include "features/events/race/RaceEventSetup.h"

namespace journey {
namespace {

bool joinTheRace(Traveller& player) {
    return game::RaceEventSetup::isActive() && !game::RaceEventPersistence::getInstance().isRoundActive() &&
           player.visit("RaceEventBadge");
}

const Habit HABITS[] = {
    {Urge::Visit, joinTheRace},
    {"RaceEventStartRacePopup", [](Traveller& player) { return player.pressIfReachable("goButton"); }},
    {"race_event_main_popoup", [](Traveller& player) { return player.visit("playButton"); }},
};

}  // namespace
}  // namespace journey
