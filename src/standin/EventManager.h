#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <vector>

namespace game {

// Live events: those that somebody activated by hand.
class EventManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventManager";

    const std::vector<std::string>& getActiveEvents() const { return _active; }
    bool isActive(std::string_view id) const { return std::ranges::count(_active, id) > 0; }
    void activate(std::string id) { _active.push_back(std::move(id)); }

private:
    std::vector<std::string> _active;
};

struct UserEventProgressVO {
    rt::Value data;

    void checkForCorruptData() {}
};

}  // namespace game
