// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <algorithm>
#include <vector>

namespace game {

struct LevelDef;

// A live event. Its modules are kept as they are written; one that it lacks is absent.
struct EventDef {
    std::string id, type, subtype;
    std::string title;  // a text key
    std::string defaultConfigId, backgroundImage;
    bool enabled = true, completed = false, countsWinstreak = true;
    rt::Value popups;  // popup name -> {layout, hard_layout, ...}
    rt::Value goals, minimap, quest, pointCollector, pvp, fakePvp, tvt, eoc;
    rt::Value progress;  // the player's

    bool isLevelValid(int /*levelId*/, std::string_view /*flow*/) const { return true; }
    bool isPaidWithKeys() const { return !minimap.isNothing() && minimap["currency"] != "life"; }
    std::string getClass(std::string_view popup) const { return popups[popup]["class"].toString(); }
};

// Live events: those that somebody activated by hand. They never end, and have no map to go back to.
class EventManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventManager";

    const std::vector<EventDef>& getActiveEvents() const { return _active; }
    const EventDef* getActiveEventById(std::string_view id) const { return getEvent(id); }
    const EventDef* getEvent(std::string_view id) const {
        return first([id](const EventDef& event) { return event.id == id; });
    }
    const EventDef* getActiveEvent(std::string_view type, std::string_view subtype = "") const {
        return first([=](const EventDef& event) { return event.type == type && event.subtype == subtype; });
    }
    const EventDef* getActiveEventWithSpecialCurrency(std::string_view currency) const {
        return first(
            [=](const EventDef& event) { return event.minimap["currency"] == currency && !event.completed; });
    }
    const EventDef* getValidActiveEventForLevel(int levelId, std::string_view flow) const {
        return first([=](const EventDef& event) { return event.isLevelValid(levelId, flow); });
    }
    bool isActive(std::string_view id) const { return getEvent(id); }

    void activate(std::string id) { _active.push_back({.id = std::move(id)}); }
    void activate(EventDef event) { _active.push_back(std::move(event)); }

    void setProgress(const EventDef& event, std::string_view member, rt::Value value) {
        _active[std::size_t(&event - _active.data())].progress.set(member, std::move(value));
    }
    void loadSkeletons() {}
    std::vector<EventDef> getEventsWithUnshownEndPopup() const { return {}; }
    void setHardLevel(const EventDef&) {}
    bool hasRoundEnded(const EventDef&) const { return false; }
    void progressFlow(const EventDef&) {}
    void exitFlow(const EventDef&) {}
    void showMapPopup(const EventDef&) {}
    void showEventPopup(const EventDef&, std::string_view /*popupName*/) {}

    // What the events hear of a level. The two that answer say whether any event has moved on.
    std::optional<int> keysForALevel(std::string_view /*mapFlow*/) const { return {}; }  // else a heart
    void clearLastLevelWon(const LevelDef&, std::string_view /*flow*/) {}
    void setLevelIdPlayed(int /*levelId*/, std::string_view /*flow*/) {}
    void clearLevelIdPlayed() {}
    bool onLevelWin(int /*levelId*/, std::string_view /*flow*/) { return false; }
    bool onLevelFail(int /*levelId*/, std::string_view /*flow*/) { return false; }

private:
    const EventDef* first(auto matches) const {
        const auto found = std::ranges::find_if(_active, matches);
        return found == _active.end() ? nullptr : &*found;
    }

    std::vector<EventDef> _active;
};

struct UserEventProgressVO {
    rt::Value data;

    void checkForCorruptData() {}
};

}  // namespace game
