// What kind of event is it?
//
// A kind describes itself once, beside the module that gives it its rules:
//
//     const EventKind TEAMS{.type = EventTypes::EVENT_TYPE_TEAM_VS_TEAM, .score = &Progress::tvtScore};
//
// and the rest of the game asks `event.kind()` for what it needs to know, never for the type. The defaults
// suit a kind that counts the levels of the main map. What one event has of its own, its art or its popups'
// layouts, stands in its entry.
//
// The server may announce events of a kind that this version of the game cannot play; those are passed over.
#pragma once
#include <string_view>

namespace game {

struct EventDef;
struct UserEventProgressVO;

struct EventKind {
    std::string_view type;  // as the entries write it

    // ---- the player's record ----
    double UserEventProgressVO::*score = nullptr;  // what its contest goes by

    static const EventKind& of(std::string_view type);  // all defaults for one that nobody has described
    static bool isPlayable(std::string_view type);

    struct Entry {  // keeps it findable as long as it lives
        explicit Entry(const EventKind&);
        Entry(const Entry&) = delete;
        ~Entry();

    private:
        std::string_view _type;
    };
    Entry entry{*this};
};

}  // namespace game
