// What kind of event is it?
//
// A kind describes itself once, beside the module that gives it its rules:
//
//     const EventKinds::Entry STREAKS{EventTypes::EVENT_TYPE_WIN_STREAK,
//                                     {.stake = EventKind::Streak, .home = "EventWinStreakPopup"}};
//
// and the rest of the game asks `event.kind()` for what it needs to know, never for the type. The defaults
// suit a kind that counts the levels of the main map. What one event has of its own, its art or its popups'
// layouts, stands in its entry.
//
// The server may announce events of a kind that this version of the game cannot play; those are passed over.
#pragma once
#include "data/NamedRecords.h"

namespace game {

struct EventDef;
struct UserEventProgressVO;

struct EventKind {
    // Where its levels are, and what leads from one to the next.
    enum Road {
        MainMap,       // the player's next level there
        BeyondTheMap,  // for players who have won all of those: home's big button leads there
        Run,           // levels from a bank, one after another until one is lost
        Trail,         // on a map of its own, which opens again after each
        TeamTrail,     // on one that a team walks in rounds, each player from its start again after a loss
        Market         // on one whose stalls a rival takes
    };

    // What a lost level of the main map costs. The play buttons there wear the icon of such an event.
    enum Stake { Nothing, Streak, Pot };

    // ---- its levels ----
    Road road = MainMap;
    Stake stake = Nothing;
    std::string_view playButton;  // what home's big button says, beyond the map
    bool isForTeams() const { return road == TeamTrail; }
    bool hasATrail() const { return road == Trail || road == TeamTrail; }
    bool hasNodes() const { return hasATrail() || road == Market; }

    // ---- its popups, by the names of their classes ----
    std::string_view home;                         // the popup from which it is played; empty: the main map
    void (*open)(const EventDef&) = nullptr;       // opens the event, if that takes more than its popup
    std::string_view intro;                        // the introduction, in place of the usual popup
    void (*introduce)(const EventDef&) = nullptr;  // introduces it, if that takes more
    std::string_view offlineNotice;                // text key of the notice for offline players
    void (*showNews)(const EventDef&, bool hasRoom) = nullptr;  // about the level just played
    bool newsShowPrizes = false;  // `showNews` shows the prizes of the goals just reached
    bool endsWithAPopup = false;  // about the player's place and prize
    bool isInPregame = true;      // with a gauge at the foot of the popup before a level
    bool opensByLink = false;     // see DeepLink.h

    // ---- the player's record ----
    double UserEventProgressVO::*score = nullptr;  // the field that its contest ranks by
    bool collects() const;                         // true if `score` is counted by its quest
    bool canBeCompleted = true;                    // else it runs to its end, whatever the player has reached

    static const EventKind& of(std::string_view type);  // the defaults for an unknown type
};

using EventKinds = rt::NamedRecords<EventKind>;

}  // namespace game
