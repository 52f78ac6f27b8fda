#include "features/hub/HomeNews.h"

#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/quests/DailyBonusManager.h"
#include "features/story/Narrative.h"
#include "runtime/Runtime.h"

#include <algorithm>

namespace game {

namespace {

using Names = std::set<std::string>;  // one for each piece of news, such as "race 12"

void add(Names& names, std::string_view kind, std::string_view name) {
    names.insert(std::string(kind).append(" ").append(name));
}

// The date is one of the names, because a new day brings news too, such as a gift.
Names whatIsOn() {
    Names names{"the day " + std::to_string(rt::runtime().time().localMidnight())};
    for (const std::string& event : Singleton::eventManager().whatIsOn()) add(names, "event", event);
    if (RaceEventSetup::isActive())
        if (const auto race = RaceEventSetup().getInstanceFinder().getActiveConfigEventInstance())
            add(names, "race", std::to_string(race->id));
    if (CascadeSalesSetup::isActive())
        add(names, "sale", std::to_string(CascadeSalesSetup::getActiveEventInstance()->id));
    if (const SeasonalRef special = Singleton::seasonalNarrativeManager().currentSeasonalSeason())
        add(names, "special", special->prefix);
    return names;
}

Names whatPopupsTell() {
    Names names;
    for (const EventDef& ended :
         Singleton::eventManager().getEventsWithUnshownEndPopup(EventManager::League::Included))
        add(names, "the end of", ended.id);
    if (Singleton::dailyBonusManager().isDue()) names.insert("the wheel");
    return names;
}

}  // namespace

void HomeNews::take() {
    _taken = whatIsOn();
    takeWhatIsTold();
}

void HomeNews::takeWhatIsTold() {
    _taken.merge(whatPopupsTell());
}

bool HomeNews::hasCome() {
    Names waiting = whatIsOn();
    waiting.merge(whatPopupsTell());
    if (!std::ranges::includes(_taken, waiting)) return true;
    _taken = std::move(waiting);  // forgets what has ended, so that it is news if it returns
    return false;
}

}  // namespace game
