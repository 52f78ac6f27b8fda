#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <vector>

namespace game {

struct LevelDef;

// Live events: those that somebody activated by hand.
class EventManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventManager";

    const std::vector<std::string>& getActiveEvents() const { return _active; }
    bool isActive(std::string_view id) const { return std::ranges::count(_active, id) > 0; }
    void activate(std::string id) { _active.push_back(std::move(id)); }

    // What the events hear of a level. The two that answer say whether any event has moved on.
    std::optional<int> keysForALevel(std::string_view /*mapFlow*/) const {
        return std::nullopt;
    }  // else a heart
    void clearLastLevelWon(const LevelDef&, std::string_view /*flow*/) {}
    void setLevelIdPlayed(int /*levelId*/, std::string_view /*flow*/) {}
    void clearLevelIdPlayed() {}
    bool onLevelWin(int /*levelId*/, std::string_view /*flow*/) { return false; }
    bool onLevelFail(int /*levelId*/, std::string_view /*flow*/) { return false; }

private:
    std::vector<std::string> _active;
};

struct UserEventProgressVO {
    rt::Value data;

    void checkForCorruptData() {}
};

}  // namespace game
