#pragma once
#include <string_view>

namespace game {

struct EventDef;
struct LevelDef;

// Decides which levels count for an event: those that match one of its "levelsValidation" rules.
class EventUtils {
public:
    static constexpr std::string_view NEW = "new";           // the player's next level, and later ones
    static constexpr std::string_view LAST = "last";         // "last:3": the last 3 levels won and later ones
    static constexpr std::string_view EOC = "eoc";           // "eoc:3": like "last:3", if all levels are won
    static constexpr std::string_view MAIN_MAP = "mainMap";  // any level of the map
    static constexpr std::string_view EVENT_TYPE = "event";  // "event:LTM": levels of an event of that type

    explicit EventUtils(const EventDef& event) : _event(event) {}

    bool isLevelIdValid(int levelId, int unlockedLevelId) const;  // false for levels that are not loaded
    bool isLevelDefValid(const LevelDef&, int unlockedLevelId) const;

private:
    bool accepts(std::string_view rule, const LevelDef&, int unlockedLevelId) const;

    const EventDef& _event;
};

}  // namespace game
