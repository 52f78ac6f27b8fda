// What kind of event is it?
//
// A kind is described in one place, beside the module with its rules:
//
//     const EventKinds::Entry STREAKS{EventTypes::EVENT_TYPE_WIN_STREAK,
//                                     {.stake = EventKind::Streak, .home = "EventWinStreakPopup"}};
//
// Ask `event.kind()` for what you need to know, rather than comparing the event's type. The defaults suit a
// kind that is played in the levels of the main map. What differs between events of one kind, such as art or
// the layouts of popups, is in the event's own entry.
//
// The server may announce events of a kind that this version of the game cannot play; those are ignored.
#pragma once
#include "data/NamedRecords.h"

namespace game {

struct EventDef;
struct UserEventProgressVO;

struct EventKind {
    // Where its levels are, and what comes after each.
    enum Road {
        MainMap,       // the player's next level of the map
        BeyondTheMap,  // for players who have won all levels of the map; home's big button leads there
        Run,           // random levels, one after another, until one is lost
        Trail,         // on a map of its own, which opens again after each level
        TeamTrail,     // on a map that a team plays in rounds
        Market         // on a map whose stalls a rival can take
    };

    // What the player loses with a lost level of the main map. If there is a stake, the play buttons show the
    // event's icon.
    enum Stake { Nothing, Streak, Pot };

    // ---- its levels ----
    Road road = MainMap;
    Stake stake = Nothing;
    std::string_view playButton;  // the text of home's big button, for BeyondTheMap
    // What its goals count, as it will be after one more win. Null if each win in its levels brings a prize.
    double (*countAfterAWin)(const EventDef&) = nullptr;
    bool isForTeams() const { return road == TeamTrail; }
    bool hasATrail() const { return road == Trail || road == TeamTrail; }
    bool hasNodes() const { return hasATrail() || road == Market; }

    // ---- its popups, by the names of their classes ----
    std::string_view home;                         // the popup from which it is played; empty: the main map
    void (*open)(const EventDef&) = nullptr;       // opens the event, if its popup alone is not enough
    std::string_view intro;                        // replaces the usual introduction
    void (*introduce)(const EventDef&) = nullptr;  // introduces it, if a popup alone is not enough
    std::string_view offlineNotice;                // text key of the notice for offline players
    // Shows popups after a level. `hasRoom` is false if enough popups are waiting already.
    void (*showNews)(const EventDef&, bool hasRoom) = nullptr;
    bool newsShowPrizes = false;  // `showNews` shows the prizes of the goals just reached
    bool endsWithAPopup = false;  // a popup with the player's place and prize
    bool isInPregame = true;      // its progress is shown below the popup that opens before a level
    bool opensByLink = false;     // see DeepLink.h

    // ---- the player's record ----
    double UserEventProgressVO::*score = nullptr;  // the field that its contest uses for the ranking
    bool collects() const;                         // true if `score` counts things collected in levels
    bool canBeCompleted = true;                    // false: it always runs until its end

    static const EventKind& of(std::string_view type);  // for an unknown type, the defaults
};

using EventKinds = rt::NamedRecords<EventKind>;

}  // namespace game
