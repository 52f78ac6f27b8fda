// The event currency "weekend_league_key", which registers a player for the league.
#pragma once
#include "runtime/clock/TimeSource.h"

namespace game::LeagueTickets {

bool areOfUse(rt::Milliseconds time);  // registration is open, and the player has room for another

}  // namespace game::LeagueTickets
