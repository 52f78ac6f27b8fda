#pragma once
#include <string_view>

namespace game {

struct EventDef;
struct LevelDef;

// Which levels count for an event: those that one of its "levelsValidation" accepts.
class EventUtils {
public:
    static constexpr std::string_view NEW = "new";           // the player's next, and those beyond
    static constexpr std::string_view LAST = "last";         // "last:3": also the three before it
    static constexpr std::string_view EOC = "eoc";           // likewise, but only at the end of the map
    static constexpr std::string_view MAIN_MAP = "mainMap";  // any of the map's
    static constexpr std::string_view EVENT_TYPE = "event";  // "event:LTM": those of the event of that type

    explicit EventUtils(const EventDef& event) : _event(event) {}

    bool isLevelIdValid(int levelId, int unlockedLevelId) const;  // never one that is not loaded
    bool isLevelDefValid(const LevelDef&, int unlockedLevelId) const;

private:
    bool accepts(std::string_view rule, const LevelDef&, int unlockedLevelId) const;

    const EventDef& _event;
};

}  // namespace game
