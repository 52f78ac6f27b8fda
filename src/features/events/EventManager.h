// STAND-IN
#pragma once
#include "features/events/EventDef.h"
#include "runtime/core/Object.h"

#include <algorithm>

namespace rt {
class TextField;
}

namespace game {

struct LevelDef;

// Live events: those that somebody activated by hand. They never end, and have no map to go back to.
class EventManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventManager";

    const std::vector<EventDef>& getActiveEvents() const { return _active; }
    const EventDef* getActiveEventById(std::string_view id) const;  // none once it has expired
    const EventDef* getEvent(std::string_view id) const;
    const EventDef* getActiveEvent(std::string_view type, std::string_view subtype = "") const;
    const EventDef* getActiveEventWithSpecialCurrency(std::string_view currency) const;
    const EventDef* getValidActiveEventForLevel(const LevelDef&, int unlockedLevelId) const;
    const EventDef* getWeekendLeague() const {  // also one that is only in its time
        const EventDef* active = getActiveEvent("PVP", "WL");
        return active ? active : getInTimeEvent("PVP", "WL");
    }
    bool hasStarted(const EventDef& event) const { return isActive(event.id); }  // its registration is over
    const EventDef* flowEvent() const;  // whose own map is being played
    const std::vector<EventDef>& getInTimeEvents() const { return _active; }
    const EventDef* getInTimeEvent(std::string_view type, std::string_view subtype) const {
        return getActiveEvent(type, subtype);
    }
    bool gsChecks() const { return backendHasAnswered; }  // about its events and its leaderboards
    bool backendHasAnswered = false;                      // for a test
    bool isActive(std::string_view id) const { return getEvent(id); }
    bool isEventComplete(const EventDef&) const;

    void activate(std::string id) { activate(EventDef{.id = std::move(id)}); }
    void activate(EventDef);
    void deactivateAll() { _active.clear(); }

    // ---- what the popups round a level ask ----
    // The layout that an event wants for a popup. None: no event cares. Empty: the popup's own.
    std::optional<std::string> layoutFor(std::string_view popupName, bool hardLevel) const;
    bool returnToFlowMap();  // after a lost level; false if no map is being played
    std::optional<int> weekendLeagueStep(int levelId) const;  // from 1, if a win would count for the league
    void startTimer(const EventDef&, rt::TextField&) {}
    void addToTerritoryTimer(const EventDef&, rt::TextField&) {}  // the time of its round

    void watch(std::string_view /*eventId*/, rt::Scope&) {}  // ends it on time for as long as the scope lasts
    void init() {}                                           // activates those that are due
    void loadSkeletons() {}
    void syncSocialData() {}
    void eventAssetsLoadComplete() {}
    std::vector<EventDef> getEventsWithUnshownEndPopup() const { return ended; }
    void setHardLevel(const EventDef&) {}
    bool hasRoundEnded(const EventDef&) const { return false; }
    bool isRoundValid(const EventDef&) const { return !roundHasChanged; }
    void progressFlow(const EventDef&) { asked.push_back("progressFlow"); }
    void exitFlow(const EventDef&) { asked.push_back("exitFlow"); }
    void replayLevel(const EventDef&);  // as its flow wants it
    void setLevelPLayed(const EventDef&, int /*levelId*/) { asked.push_back("setLevelPLayed"); }
    void updatePvpScore(const EventDef&) { asked.push_back("updatePvpScore"); }
    void showMapPopup(const EventDef&) { asked.push_back("showMapPopup"); }
    void showEventPopup(const EventDef&, std::string_view popupName) { asked.emplace_back(popupName); }

    // What the events hear of a level. The two that answer say whether any event has moved on.
    std::optional<int> keysForALevel(std::string_view /*mapFlow*/) const { return {}; }  // else a heart
    void clearLastLevelWon(const LevelDef&, std::string_view /*flow*/) {}
    void setLevelIdPlayed(int /*levelId*/, std::string_view /*flow*/) {}
    void clearLevelIdPlayed() {}
    bool onLevelWin(int /*levelId*/, std::string_view /*flow*/) { return false; }
    bool onLevelFail(int /*levelId*/, std::string_view /*flow*/) { return false; }

    // For a test
    std::vector<EventDef> ended;
    std::vector<std::string> asked;  // what it would have done
    bool roundHasChanged = false;

private:
    const EventDef* first(auto matches) const {
        const auto found = std::ranges::find_if(_active, matches);
        return found == _active.end() ? nullptr : &*found;
    }
    std::optional<EventPopupDef> popupOf(const EventDef&, std::string_view popupName) const;

    std::vector<EventDef> _active;
};

}  // namespace game
