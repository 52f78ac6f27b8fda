// What several of the events' level popups show.
#pragma once
#include "features/events/EventDef.h"

namespace rt {
class Container;
class TextField;
}  // namespace rt

namespace game {

class TextFieldTimerUtil;

namespace EventParts {

bool isBeingWalked(const EventDef&);  // a map is being played, and this event has nodes left
int nodeOf(const EventDef&);          // from 0
int levelNumberOf(int levelId);       // for the player: on an event's map, that of its node
int numberPlayed(int levelId);        // the same after a level: its node has moved on, or its event is over
std::string prizeOfTheNode(const EventDef&);
int winsAtStake();       // in a row: they end if the round is lost
int chipsAtStake();      // of a high roller, who loses them with it
bool starsAreAtStake();  // another try at the round's level would be worth fewer

const EventDef::Team* teamOf(const EventDef&, std::string_view groupId);
const EventDef::Team* playersTeam(const EventDef&);
double endOfTheRound(const EventDef&);
[[nodiscard]] rt::Ref<TextFieldTimerUtil> countDownTheRound(const EventDef&, rt::TextField&);

void showSpidersInSeason(rt::Container* spidersContainer);

}  // namespace EventParts
}  // namespace game
