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

bool isBeingWalked(const EventDef&);  // a map is open, perhaps another event's, and this event goes on
int nodeOf(const EventDef&);          // the player's node, from 0
int levelNumberOf(int levelId);       // as shown to the player: on an event's map, the number of the node
// Like levelNumberOf(), but keeps the number of the latest round's level after a win. On an event's map,
// levelNumberOf() then already returns the number of the next node.
int numberPlayed(int levelId);
std::string prizeOfTheNode(const EventDef&);
bool starsAreAtStake();                          // another try at this level would earn fewer stars
std::vector<std::string_view> lossesInEvents();  // text keys: what a loss would end, such as a streak
std::string costOfLeaving();                     // a line for each loss; empty if leaving the level is free

bool isStillOn(const EventDef&);  // false after the event, and after the round in which the level began
// True if the round's level cannot be tried again, because its event is over. A win still counts.
bool hasOutlastedItsEvent();
bool isThisWinAtStake();  // true if such a level, which cannot be tried again, would still bring a prize

const EventDef::Team* teamOf(const EventDef&, std::string_view groupId);
const EventDef::Team* playersTeam(const EventDef&);
double endOfTheRound(const EventDef&);
[[nodiscard]] rt::Ref<TextFieldTimerUtil> countDownTheRound(const EventDef&, rt::TextField&);

void showSpidersInSeason(rt::Container* spidersContainer);

}  // namespace EventParts
}  // namespace game
