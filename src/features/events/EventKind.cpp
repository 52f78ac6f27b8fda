#include "features/events/EventKind.h"

#include "features/events/UserEventProgressVO.h"

namespace game {

bool EventKind::collects() const {
    return score == &UserEventProgressVO::collectionScore || score == &UserEventProgressVO::pvpScore;
}

const EventKind& EventKind::of(std::string_view type) {
    static const EventKind UNKNOWN{};
    const EventKind* known = EventKinds::find(type);
    return known ? *known : UNKNOWN;
}

}  // namespace game
