#pragma once
#include "features/events/EventDef.h"
#include "features/hub/badges/BadgesScheduler.h"
#include "features/hub/badges/IBadge.h"

namespace game {

// Walks the configured badge types, and makes the badge of each feature that has something to show.
class BadgesOrder {
public:
    BadgesOrder(std::vector<std::string> badgesOrder, rt::Ref<BadgesScheduler> badgesScheduler)
        : _badgesOrder(std::move(badgesOrder)), _badgesScheduler(std::move(badgesScheduler)) {}

    int badgesLength() const { return int(_badgesOrder.size()); }
    rt::Ref<IBadge> getNextBadge();  // null for a feature that is not available, and at the end
    void resetIndex() { _index = 0; }

    rt::Ref<IBadge> getBadge(std::string_view badgeType) const;  // a new one at every call

    // The one event of a type that gets the badge: an ended one whose result the player has not seen, else
    // the running one that ends last.
    static std::optional<EventDef> eventFor(std::string_view type);

private:
    std::vector<std::string> _badgesOrder;
    rt::Ref<BadgesScheduler> _badgesScheduler;
    std::size_t _index = 0;
};

}  // namespace game
